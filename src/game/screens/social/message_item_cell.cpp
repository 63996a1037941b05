/*
 * Fills one chat row from a message and answers the taps on it. SetMessageData keeps a copy of the
 * message, and the click handlers take the sender and the room from that copy. Blocking or
 * unblocking changes ChatUserFilter first and refills the list after it, so that the rows are
 * built from the new filter.
 */
#include "game/screens/social/message_item_cell.h"

#include "game/screens/home/ui_home_controller.h"
#include "game/screens/social/chat_panel.h"
#include "game/screens/social/player_name.h"
#include "game/services/online/avatar.h"
#include "game/services/online/context.h"
#include "platform/ui/list.h"

namespace Plumwing::Chat {

// The ids are compared by their text, not by pointer: "smile" gives "Screens/Online/Emoji/smile".
std::string EmojiDatabase::PictureOf(std::string_view id) {
    return std::ranges::count(ids, id) > 0 ? "Screens/Online/Emoji/" + std::string(id) : "";
}

void MessageItemCell::SetMessageData(const MessageChat& message) {
    data = message;
    usernameText->text = ShownName(data.username);
    usernameText->color = data.isMine ? mineColor : nameColor;
    ShowAvatar(*avatarImage, data.avatarUrl, data.isMine);
    vipImage->SetActive(data.vipLevel >= 0);
    vipText->text = GetRomanString(data.vipLevel);

    const bool isBlocked = ChatUserFilter::Contains(data.playerId);
    const bool isEmoji = data.messageType == MessageType::Emoji;
    // Closes an offer to block that was opened while the cell showed an earlier message.
    blockButton->SetActive(false);
    unblockButton->SetActive(isBlocked);
    blockedPanel->SetActive(isBlocked);
    blockedText->text = Translate("Blocked Content");
    emojiImage->GetNode()->SetActive(!isBlocked && isEmoji);
    emojiImage->SetPicture(EmojiDatabase::PictureOf(data.emojiId));
    messagePanel->SetActive(!isBlocked && !isEmoji);
    messageText->text = data.msg;
    inviteButton->GetNode()->SetActive(data.messageType == MessageType::Invite);
    inviteButton->SetInteractable(!data.isMine && !data.isExpire);
    for (Sprite* background : messageBGImage)
        background->color = data.isMine ? mineColor : data.gameMode == GameMode::COOP ? colorCoop : Color();
}

// Measures with the style of messageText and the width of its layout, and leaves the shown text as
// it is.
float MessageItemCell::GetSize(const std::string& text) const {
    return TextLayout(text, *messageText, {messageText->GetNode()->Get<Layout>()->width, 0}).Size().y;
}

const char* MessageItemCell::GetRomanString(int vipLevel) {
    constexpr const char* numerals[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"};
    return numerals[vipLevel > 0 && vipLevel < std::ssize(numerals) ? vipLevel : 0];
}

void MessageItemCell::OnClickProfileButton() {
    if (!data.isMine && !ChatUserFilter::Contains(data.playerId)) blockButton->SetActive(!blockButton->IsActive());
}

void MessageItemCell::OnClickBlockButton() {
    ChatUserFilter::AddKey(data.playerId);
    RefillList();
}

void MessageItemCell::OnClickUnblockButton() {
    ChatUserFilter::RemoveKey(data.playerId);
    RefillList();
}

// Other rows of the same sender change too.
void MessageItemCell::RefillList() { GetNode()->GetInParents<List>()->Refill(); }

// The duel lobby joins the room when it opens.
void MessageItemCell::OnClickInviteButton() {
    // Must be set before OnClickPvP, or the lobby would open with the previous room name.
    Context::RoomName() = data.roomId;
    ChatPanel::Instance()->ToggleOff();
    if (UIHomeController* home = UIHomeController::Instance()) home->OnClickPvP();
}

COMPONENT(MessageItemCell)

}   // namespace Plumwing::Chat
