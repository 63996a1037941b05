#include "game/ui/waiting_box.h"

namespace {

constexpr float longest = 20;     // s, of a wait with a message
constexpr float typingTime = 2;   // s

// As many whole letters as a share of the text has.
std::string Beginning(const std::string& text, float share) {
    size_t end = static_cast<size_t>(static_cast<float>(text.size()) * share);
    while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
    return text.substr(0, end);
}

}   // namespace

WaitingBox* WaitingBox::Setup() {
    if (!instance) instance = Copy("Dialog/Prefabs/Boxs/WaitingBox")->Get<WaitingBox>();
    instance->GetNode()->SetActive(true);
    return instance;
}

void WaitingBox::Open(const std::string& msg) {
    GetNode()->SetActive(true);
    icon->alpha = 1;
    background->alpha = 0.5f;
    typing.Stop();
    msgText->text = msg;
    if (msg.empty()) return;
    auto type = [this, msg](float share) { msgText->text = Beginning(msg, share); };
    typing = Change(GetNode(), 0, 1, typingTime, type, {.ease = Ease::InOutSine, .loops = 0});
}

void WaitingBox::ShowWaiting(const std::string& msg) {
    action = nullptr;
    Open(msg);
    TimeOut(longest);
}

void WaitingBox::ShowWaiting(float time, std::function<void()> whenOver) {
    Open({});
    action = std::move(whenOver);
    TimeOut(time);
}

void WaitingBox::ShowWaitingWithoutIcon() {
    ShowWaiting();
    icon->alpha = background->alpha = 0;
}

void WaitingBox::HideWaiting() {
    _waitDispose.Stop();
    GetNode()->SetActive(false);
}

void WaitingBox::TimeOut(float time) {
    _waitDispose.Stop();
    _waitDispose = Start(Wait(time));
}

Routine WaitingBox::Wait(float time) {
    co_await RealSeconds(time);
    Log("TimeOut");
    std::function<void()> run = action;
    HideWaiting();
    if (run) run();
}
COMPONENT(WaitingBox)
