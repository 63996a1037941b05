/*
 * Sends a message to the log and, when screen logging is enabled, adds it to a text shown over the
 * scene. LogMessage keeps the accumulated text and a count of appended messages, and Show writes
 * that text into a label it builds on first use.
 */
#include "game/core/brisk_debug.h"

#include "platform/base/log.h"
#include "platform/graphics/group.h"
#include "platform/graphics/text.h"
#include "platform/ui/layout.h"

namespace {

constexpr int maxLines = 50;

}   // namespace

BriskDebug* BriskDebug::CreateSingleton() { return Node::Create("ScreenLogger")->Add<BriskDebug>(); }

void BriskDebug::LogMessage(const std::string& message, bool clearScreen, bool error) {
    if (error) LogError(message);
    else Log(message);
    if (!enableLog) return;
    if (clearScreen) {
        logMessage = message;
    } else {
        // The 50th append clears the text first, so its own message starts the new screenful.
        if (++lineCount >= maxLines) {
            lineCount = 0;
            logMessage.clear();
        }
        logMessage += "\n" + message;
    }
    Show();
}

void BriskDebug::Show() {
    if (!label) {
        Node* canvas = Node::Create("Log", GetNode());
        canvas->Add<Canvas>()->order = 1000;   // on top of everything
        Node* line = Node::Create("Text", canvas);
        Layout* layout = line->Add<Layout>();
        layout->left = layout->right = layout->top = 10;
        label = line->Add<Text>();
        label->typeface = Typeface::Regular;
        label->fontSize = 16;
        label->align = Align::Left;
    }
    label->text = logMessage;
}

COMPONENT(BriskDebug)
