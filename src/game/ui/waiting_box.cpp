#include "game/ui/waiting_box.h"

#include "game/core/ui_localization.h"
#include "game/ui/screen_preview.h"
#include "platform/base/utf8.h"

namespace {

constexpr float defaultTimeout = 20;   // s
constexpr float typingTime = 2;        // s

// Returns the first `fraction` of the string without splitting a UTF-8 character.
std::string Prefix(const std::string& text, float fraction) {
    size_t end = static_cast<size_t>(static_cast<float>(text.size()) * fraction);
    while (end < text.size() && IsUtf8Continuation(text[end])) ++end;
    return text.substr(0, end);
}

}   // namespace

WaitingBox* WaitingBox::Setup() {
    if (!instance) instance = Instantiate("Dialog/Prefabs/Boxs/WaitingBox")->Get<WaitingBox>();
    instance->GetNode()->SetActive(true);
    return instance;
}

void WaitingBox::Open(const std::string& msg) {
    GetNode()->SetActive(true);
    plate->SetActive(true);
    background->alpha = 0.5f;
    typing.Stop();
    msgText->text = msg;
    msgText->GetNode()->SetActive(!msg.empty());
    if (msg.empty()) return;
    auto showPrefix = [this, msg](float fraction) { msgText->text = Prefix(msg, fraction); };
    typing = TweenValue(this, 0, 1, typingTime, showPrefix, {.ease = Ease::InOutSine, .loops = 0});
}

void WaitingBox::ShowWaiting(const std::string& msg) {
    action = nullptr;
    Open(msg);
    TimeOut(defaultTimeout);
}

void WaitingBox::ShowWaiting(float time, std::function<void()> onTimeout) {
    Open({});
    action = std::move(onTimeout);
    TimeOut(time);
}

void WaitingBox::ShowWaitingWithoutIcon() {
    ShowWaiting();
    plate->SetActive(false);
    background->alpha = 0;
}

void WaitingBox::HideWaiting() {
    _waitDispose.Stop();
    GetNode()->SetActive(false);
}

void WaitingBox::TimeOut(float time) {
    _waitDispose.Stop();
    _waitDispose = StartCoroutine(Wait(time));
}

Coroutine WaitingBox::Wait(float time) {
    co_await RealSeconds(time);
    LogDebug("TimeOut");
    std::function<void()> callback = action;
    HideWaiting();
    if (callback) callback();
}
COMPONENT(WaitingBox)

static const Node* PreviewWaitingBox() {
    WaitingBox* box = WaitingBox::Setup();
    box->ShowWaiting(UILocalization::GetLocalizedValue("txt_loading"));
    return box->GetNode();
}

SCREEN_PREVIEW(.name = "waiting_box", .open = PreviewWaitingBox, .settleTime = 1.9f)
