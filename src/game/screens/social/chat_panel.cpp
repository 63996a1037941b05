#include "game/screens/social/chat_panel.h"

#include "game/core/app_settings.h"
#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/pvp/upcalls.h"
#include "game/screens/social/sample_players.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/sprite.h"

namespace Plumwing::Chat {

namespace {

constexpr float startDelay = 1, slideTime = 0.3f, toastTime = 3;   // s
constexpr float closedOffset = -661;                               // canvas units

}   // namespace

void ChatPanel::Start() {
    for (const char* id : EmojiDatabase::ids) {
        Node* button = Instantiate("UI/Online/EmojiButton", emojiContainer);
        button->Get<Sprite>()->SetPicture(EmojiDatabase::PictureOf(id));
        button->Get<Button>()->onTap = [this, id] { SendEmoji(id); };
    }
    chatInputField->maxLength = maxMessageLength;
    chatInputField->onBeginTyping = [this] { ShowEmojis(false); };
    chatInputField->onSubmit = [this] {
        Send();
        chatInputField->BeginTyping();   // for the next message
    };
    RegisterListener(*this, EventID::LoadAvatarDone, &ChatPanel::CacheProfile);
    CacheProfile();
    StartCoroutine(WaitInitChat());
}

// Connecting

Coroutine ChatPanel::WaitInitChat() {
    co_await Until{MyPlayFabManager::IsLoggedOnPlayFab};
    co_await Seconds(startDelay);
    PvPInit();
}

// Without a login, each opening tries again.
void ChatPanel::PvPInit() {
    auto start = [self = Ref(this)] {
        if (self && !self->chatWrapper) self->SwtichToWorldChannel();
    };
    MyPlayFabManager::Instance().LogOnPlayFabDevice(true, start, {}, true);
}

// After a move to another account, other messages are the player's own.
void ChatPanel::CacheProfile() {
    const std::optional<PlayerProfile>& profile = Context::CurrentUserPlayfabProfile();
    const std::optional<PlayerProfile> previous = std::exchange(cacheProfile, profile);
    if (!previous || ComparerModel::Equals(previous, profile)) return;
    for (const auto& [channel, wrapper] : allChannels) {
        for (MessageChat& message : wrapper->MessageList) message.isMine = message.playerId == profile->playerId;
    }
    if (chatWrapper) messageLoader->LoadLargeData(chatWrapper->MessageList);
}

ChatWrapper& ChatPanel::InitChannel(const std::string& channel) {
    ChatWrapper*& wrapper = allChannels[channel];
    if (!wrapper) {
        wrapper = GetNode()->Add<ChatWrapper>();
        wrapper->onMessages = [this, wrapper](int dropped) {
            if (wrapper == chatWrapper) messageLoader->ShowNewMessages(dropped);
        };
        wrapper->onSendFailed = [this](const MessageChat& message) { ShowSendFailure(message); };
        wrapper->Connect(AppSettings::Instance().chatApplication, channel);
    }
    chatWrapper = wrapper;
    messageLoader->LoadLargeData(wrapper->MessageList);
    return *wrapper;
}

void ChatPanel::Update() {
    if (!overlay->GetNode()->IsActive()) return;
    sendButton->SetInteractable(CanSend());
    openEmojiButton->SetInteractable(CanSend());
    const bool isConnected = chatWrapper && chatWrapper->CanChat();
    const Connection::State state = OnlineService::Main().GetState();
    const bool isConnecting = state == Connection::State::Connecting;
    // Once connected, the channel opens in a moment: a warning would only flash up.
    const bool isOpening = state == Connection::State::Connected && chatWrapper && chatWrapper->IsSubscribing();
    const bool isWarned = !isConnected && !isOpening;
    warningText->text = UILocalization::GetLocalizedValue(isConnecting ? "lb_check_connecting" : "txt_chat_offline");
    emptyHint->SetActive(isConnected && chatWrapper->MessageList.empty());
    if (connectionWaningContainer->IsActive() == isWarned) return;
    connectionWaningContainer->SetActive(isWarned);
    ShowEmojis(false);
    FitList();
}

// Opening and closing

void ChatPanel::ToggleOn() {
    isOpen = true;
    overlay->GetNode()->SetActive(true);
    PvPInit();
    Update();
    FitList();
    slide.Stop();
    slide = StartCoroutine(Slide());
}

void ChatPanel::ToggleOff() {
    isOpen = false;
    chatInputField->EndTyping();
    slide.Stop();
    slide = StartCoroutine(Slide());
}

Coroutine ChatPanel::Slide() {
    overlay->interactable = isOpen;
    const float target = isOpen ? 1 : 0;
    for (;; co_await NextFrame()) {
        openness = MoveTowards(openness, target, Time::RealDelta() / slideTime);
        const float rest = (1 - openness) * (1 - openness);   // slows down towards the open position
        panel->Get<Layout>()->SetOffset({closedOffset * rest, 0});
        overlay->alpha = 1 - rest;
        if (openness == target) break;
    }
    overlay->GetNode()->SetActive(isOpen);
}

bool ChatPanel::OnBack() {
    if (!isOpen) return false;
    if (emojiContainer->IsActive()) ShowEmojis(false);
    else ToggleOff();
    return true;
}

void ChatPanel::ShowEmojis(bool isShown) {
    if (emojiContainer->IsActive() == isShown) return;
    emojiContainer->SetActive(isShown);
    FitList();
}

// The list gives way to the emojis and the warning.
void ChatPanel::FitList() {
    body->UpdateLayout();
    messageLoader->ShowNewest();
}

// Sending

void ChatPanel::Send() {
    if (!CanSend() || chatInputField->Value().empty()) return;
    chatWrapper->SendMessage(chatInputField->Value());
    chatInputField->Set("");
    messageLoader->ShowNewest();
}

void ChatPanel::SendEmoji(const std::string& id) {
    ShowEmojis(false);
    if (CanSend()) chatWrapper->SendEmoji(id);
}

void ChatPanel::SendInvite(const std::string& text, const std::string& room, GameMode mode) {
    ShowEmojis(false);
    if (chatWrapper) chatWrapper->SendInvite(text, room, mode);
}

void ChatPanel::SendInviteExpire(const std::string& room) {
    ShowEmojis(false);
    if (chatWrapper) chatWrapper->SendInviteExpire(room);
}

void ChatPanel::ShowSendFailure(const MessageChat& message) {
    if (message.messageType == MessageType::PlainText && chatInputField->Value().empty())
        chatInputField->Set(message.msg);
    CreateToastMessage::Instance().ShowMessage("txt_message_not_sent", toastTime);
}

COMPONENT(ChatPanel)

static bool SendDuelInvite(const std::string& room) {
    ChatPanel* chat = ChatPanel::Instance();
    const bool canSend = chat && chat->CanSend();
    if (canSend) chat->SendInvite(UILocalization::GetLocalizedValue("txt_duel_invite"), room, GameMode::ONLINE);
    else CreateToastMessage::Instance().ShowMessage("txt_message_not_sent", toastTime);
    return canSend;
}

BIND_UPCALL(sendDuelInvite, SendDuelInvite)
BIND_UPCALL(expireDuelInvite, [](const std::string& room) {
    if (ChatPanel* chat = ChatPanel::Instance()) chat->SendInviteExpire(room);
})

static const Node* PreviewChannel(const std::string& channel) {
    ChatPanel& chat = *ChatPanel::Instance();
    auto from = [](int rank, MessageChat message) {
        const UserProfile player = SamplePlayer(rank);
        message.playerId = player.id;
        message.username = player.name;
        message.avatarUrl = player.avatar;
        return message;
    };
    chat.ToggleOn();
    auto& wrapper = chat.InitChannel(channel);
    wrapper.MessageList = {from(7, {.msg = "Level 24 done at last! Shoot the left claw first, then the rest is easy."}),
                           from(2, {.msg = "Thanks, that helped a lot.", .isMine = true}),
                           from(3, {.messageType = MessageType::Invite, .msg = "Who is up for a duel?"}),
                           from(4, {.msg = "Buy gold at my place"}),
                           from(5, {.messageType = MessageType::Emoji, .emojiId = "laugh"})};
    ChatUserFilter::AddKey(SamplePlayer(4).id);
    wrapper.onMessages(0);
    return chat.GetNode();
}

static const Node* PreviewEmojis() {
    ChatPanel& chat = *ChatPanel::Instance();
    chat.ToggleOn();
    chat.CallLater([&chat] { chat.ToggleEmojiContainer(); }, 0.3f);   // once it has connected
    return chat.GetNode();
}

SCREEN_PREVIEW(
        .name = "chat", .open = [] { return PreviewChannel(WORLD_CHANNEL); })
SCREEN_PREVIEW(.name = "chat_emoji", .open = PreviewEmojis)
SCREEN_PREVIEW(
        .name = "chat_offline", .open = [] { return PreviewChannel("one that the service refuses"); })

}   // namespace Plumwing::Chat
