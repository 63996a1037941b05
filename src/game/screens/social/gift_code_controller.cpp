#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/rewards/popup_rewards_received.h"
#include "game/screens/social/create_gift_code.h"
#include "game/services/online/gift_codes.h"
#include "game/session/random_reward.h"
#include "game/ui/create_loading.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/screen_preview.h"
#include "platform/base/utf8.h"
#include "platform/graphics/text.h"
#include "platform/net/web.h"
#include "platform/ui/input_field.h"

namespace {

constexpr int GIFTCODE_LENGHT = 6;   // characters in the shortest code
constexpr int maxDailyRequests = 100;
constexpr float timeout = 10, toastTime = 3;   // s

void ShowToast(const char* sentence) { CreateToastMessage::Instance().ShowMessage(sentence, toastTime); }

// The answer may come during a battle, which would run on behind the popup.
Coroutine Announce(std::vector<UIReward> rewards) {
    co_await Until{[] { return UIHomeController::IsOpen(); }};
    PopupRewardsReceived::Open(rewards, 3);
}

void Grant(const std::string& code, const std::vector<UIReward>& rewards) {
    for (const UIReward& reward : rewards)
        UIPlayerInfor::Instance()->AddReward(reward.itemReward, static_cast<int>(reward.sumReward));
    Save().AddGiftCodeReceved(code);
    Save().AddListGiftCodeClaimed(code);
    Save().SaveSoon();
    PostEvent(EventID::UpdateUI);
    UIPlayerInfor::Instance()->StartCoroutine(Announce(rewards));
}

// A random item is worth nothing until it is drawn.
std::vector<UIReward> Drawn(std::vector<UIReward> rewards) {
    for (UIReward& reward : rewards) reward.itemReward = DrawReward(reward.itemReward);
    return rewards;
}

// Doesn't need the popup, which may be gone by now: the service has recorded the code, so its gifts are due.
void ShowResult(const std::string& code, const GiftResult& result) {
    using enum GiftResult::Outcome;
    CreateLoading::Instance().Close();
    if (result.outcome != NoConnection && result.outcome != NotSaved) CreateGiftCode::Instance().CloseBoard();
    switch (result.outcome) {
        case Accepted: return Grant(code, Drawn(result.rewards));
        case Invalid: return ShowToast("Invalid code!");
        case AlreadyRedeemed: return ShowToast("Error. The gift code is already redeemed.");
        case NoConnection: return ShowToast("Cannot connect to server. Please try again later!");
        case NotSaved: return ShowToast("txt_save_not_saving");
    }
}

}   // namespace

// The popup in which a gift code is entered.
class GiftCodeController : public Component, public BackHandler {
public:
    void OnCreate() override {
        inputField->onSubmit = [this] { ConfirmGiftCode(); };
    }

    void ConfirmGiftCode() {
        using enum GiftResult::Outcome;
        const std::string code = inputField->Value();
        if (code.empty()) return ShowToast("Please enter your gift code!");
        const auto length = std::ssize(code) - std::ranges::count_if(code, IsUtf8Continuation);
        if (length < GIFTCODE_LENGHT || Save().GetCountSendGiftCode() > maxDailyRequests)
            return ShowResult(code, {Invalid});
        if (std::ranges::count(Save().GetListGiftCodeClaimed(), code) > 0) return ShowResult(code, {AlreadyRedeemed});
        if (!Web::HasNetwork()) return ShowResult(code, {NoConnection});
        CreateLoading::Instance().InitTimeOut(timeout);
        CheckGiftCode(code, [code](const GiftResult& result) { ShowResult(code, result); });
    }

    void ClosePopup() { CreateGiftCode::Instance().CloseBoard(); }
    bool OnBack() override {
        ClosePopup();
        return true;
    }

private:
    InputField* inputField = nullptr;
    METHODS(ConfirmGiftCode, ClosePopup)
    PROPERTIES(Component, inputField)
};
COMPONENT(GiftCodeController)

static const Node* PreviewGiftCode() {
    CreateGiftCode::Instance().Init();
    return Scene::Find("GiftCode(Clone)");
}

SCREEN_PREVIEW(.name = "gift_code", .open = PreviewGiftCode)
