#include "game/screens/social/chat_message_loader.h"

namespace Plumwing::Chat {

namespace {

// Canvas units.
constexpr float cellFrame = 109;   // the name and the bubble's padding
constexpr float minTextHeight = 70, inviteButtonHeight = 100, emojiHeight = 80;

constexpr int largeBatch = 10;   // more messages at once always scroll to the newest

}   // namespace

void ChatMessageLoader::LoadLargeData(std::vector<MessageChat>& messages) {
    data = &messages;
    scroller->rowHeight = [this](int index) { return GetCellViewSize((*data)[static_cast<size_t>(index)]); };
    scroller->fillRow = [this](Node& row, int index) {
        row.Get<MessageItemCell>()->SetMessageData((*data)[static_cast<size_t>(index)]);
    };
    scroller->SetCount(static_cast<int>(messages.size()));
    ShowNewest();
}

void ChatMessageLoader::ShowNewMessages(int dropped) {
    scroller->RemoveFirst(dropped);
    const int added = static_cast<int>(data->size()) - scroller->Count();
    // Also while the chat is closed. Measuring a thousand messages when it opens could freeze the game, as each letter
    // takes time when it first appears.
    for (MessageChat& message : *data) GetCellViewSize(message);
    const List::Range visible = scroller->VisibleRange();
    const bool follows = visible.begin == visible.end || added > largeBatch || visible.end >= scroller->Count() - 1;
    scroller->Append(added);
    if (follows) ShowNewest();
    // Without a refill, an open Block button stays open.
    for (int index = visible.begin; index < visible.end; ++index) {
        const MessageChat& message = (*data)[static_cast<size_t>(index)];
        Node* row = scroller->RowAt(index);
        if (row && message.isExpire) row->Get<MessageItemCell>()->SetMessageData(message);
    }
}

void ChatMessageLoader::ShowNewest() { scroller->ScrollToRow(scroller->Count() - 1, List::Alignment::End); }

float ChatMessageLoader::GetCellViewSize(MessageChat& message) const {
    if (message.size < 0) {
        const float text = chatItemSample->GetSize(message.msg);
        message.size = message.messageType == MessageType::Emoji    ? emojiHeight
                       : message.messageType == MessageType::Invite ? text + inviteButtonHeight
                                                                    : std::max(text, minTextHeight);
    }
    return message.size + cellFrame;
}

COMPONENT(ChatMessageLoader)

}   // namespace Plumwing::Chat
