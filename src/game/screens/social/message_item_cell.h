#pragma once

#include "game/services/online/chat_wrapper.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

namespace Plumwing::Chat {

// The chat's pictures, in the order of their buttons.
struct EmojiDatabase {
    static constexpr const char* ids[] = {"smile", "laugh", "love", "wow", "wink", "sad", "angry", "sleepy"};
    static std::string PictureOf(std::string_view id);   // empty for an unknown id
};

// One row of the chat: the sender, and a text, an emoji or an invite. A tap on the picture offers to block the sender.
class MessageItemCell : public Component {
public:
    void SetMessageData(const MessageChat& message);
    // The height that a text needs in this cell.
    float GetSize(const std::string& text) const;
    static const char* GetRomanString(int vipLevel);

    void OnClickProfileButton();
    void OnClickBlockButton();
    void OnClickUnblockButton();
    void OnClickInviteButton();

private:
    void RefillList();

    Text *messageText = nullptr, *usernameText = nullptr, *vipText = nullptr, *blockedText = nullptr;
    Sprite *emojiImage = nullptr, *avatarImage = nullptr;
    Node *vipImage = nullptr, *messagePanel = nullptr, *blockedPanel = nullptr;
    Node *blockButton = nullptr, *unblockButton = nullptr;
    Button* inviteButton = nullptr;
    std::vector<Sprite*> messageBGImage;
    Color mineColor, colorCoop, nameColor;

    MessageChat data;
    METHODS(OnClickProfileButton, OnClickBlockButton, OnClickUnblockButton, OnClickInviteButton)
    PROPERTIES(Component, messageText, usernameText, vipText, blockedText, emojiImage, avatarImage, vipImage,
               messagePanel, blockedPanel, blockButton, unblockButton, inviteButton, messageBGImage, mineColor,
               colorCoop, nameColor)
};

}   // namespace Plumwing::Chat
