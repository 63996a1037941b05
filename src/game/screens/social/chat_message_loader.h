#pragma once

#include "game/screens/social/message_item_cell.h"
#include "platform/ui/list.h"

namespace Plumwing::Chat {

// Feeds a channel's messages to the chat's list. Each message is measured once.
class ChatMessageLoader : public Component {
public:
    // Shows these messages, which must outlive this use, from the newest.
    void LoadLargeData(std::vector<MessageChat>& messages);
    // Shows the messages that have been appended since, without the oldest ones that were dropped. It scrolls along unless
    // the player is reading older ones.
    void ShowNewMessages(int dropped);
    void ShowNewest();

private:
    float GetCellViewSize(MessageChat& message) const;

    List* scroller = nullptr;
    MessageItemCell* chatItemSample = nullptr;   // for measuring
    std::vector<MessageChat>* data = nullptr;
    PROPERTIES(Component, scroller, chatItemSample)
};

}   // namespace Plumwing::Chat
