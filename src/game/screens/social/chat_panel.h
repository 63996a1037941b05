#pragma once

#include "game/core/singleton.h"
#include "game/screens/social/chat_message_loader.h"
#include "game/services/online/chat_wrapper.h"
#include "game/ui/back_handler.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/input_field.h"
#include "platform/ui/layout.h"

namespace Plumwing::Chat {

// The chat, which slides in from the left of the home scene. It connects soon after the login, and collects messages
// also while it is closed.
class ChatPanel : public SceneSingleton<ChatPanel>, public BackHandler {
public:
    bool IsOpen() const { return isOpen; }
    void ToggleChatPanel() { isOpen ? ToggleOff() : ToggleOn(); }
    void ToggleOn();
    void ToggleOff();
    void ToggleEmojiContainer() { ShowEmojis(!emojiContainer->IsActive()); }
    bool OnBack() override;

    bool CanSend() const { return chatWrapper && chatWrapper->CanChat() && chatWrapper->CanChatEnable(); }
    // These do nothing before the chat has started.
    void Send();
    void SendEmoji(const std::string& id);
    void SendInvite(const std::string& text, const std::string& room, GameMode mode);
    void SendInviteExpire(const std::string& room);

    // Shows a channel, and connects to it the first time.
    ChatWrapper& InitChannel(const std::string& channel);
    void SwtichToWorldChannel() { InitChannel(WORLD_CHANNEL); }
    void SwtichToGuildChannel() { InitChannel(GUILD_CHANNEL); }

    void Start() override;
    void Update() override;

private:
    Coroutine WaitInitChat();
    void PvPInit();
    void CacheProfile();
    void ShowEmojis(bool isShown);
    void ShowSendFailure(const MessageChat& message);
    Coroutine Slide();
    void FitList();

    FadingGroup* overlay = nullptr;   // the dimmer and the panel
    Node *panel = nullptr, *emojiContainer = nullptr, *connectionWaningContainer = nullptr, *emptyHint = nullptr;
    Text* warningText = nullptr;
    Layout* body = nullptr;
    Button *sendButton = nullptr, *openEmojiButton = nullptr;
    InputField* chatInputField = nullptr;
    ChatMessageLoader* messageLoader = nullptr;

    std::map<std::string, ChatWrapper*> allChannels;
    ChatWrapper* chatWrapper = nullptr;   // the one shown
    std::optional<PlayerProfile> cacheProfile;
    bool isOpen = false;
    float openness = 0;   // 0 to 1
    CoroutineHandle slide;
    METHODS(ToggleOff, ToggleEmojiContainer, Send, SendEmoji, SwtichToWorldChannel, SwtichToGuildChannel)
    PROPERTIES(SceneSingleton, overlay, panel, emojiContainer, connectionWaningContainer, emptyHint, warningText, body,
               sendButton, openEmojiButton, chatInputField, messageLoader)
};

}   // namespace Plumwing::Chat
