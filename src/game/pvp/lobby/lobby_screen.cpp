#include "game/pvp/lobby/lobby_screen.h"

#include "game/core/sound_manager.h"
#include "game/pvp/duel_message.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/layout.h"

COMPONENT(LobbyScreen)

namespace {

constexpr float cardTime = 0.35f, versusTime = 0.22f;   // s
constexpr float dropHeight = 520;                       // canvas units, from which the opponent's card falls
constexpr float ownCardDrop = 120;                      // into the room that the tab bar leaves

Tween Slide(Node* node, float from, float to, Ease ease) {
    Layout* layout = node->Get<Layout>();
    layout->SetOffset({0, from});
    return TweenValue(layout, from, to, cardTime, [layout](float y) { layout->SetOffset({0, y}); }, {.ease = ease});
}

}   // namespace

void LobbyScreen::ShowEntries() {
    reveal.Stop();
    Panel_JoinRoom->SetActive(true);
    Panel_InRoom->SetActive(false);
}

void LobbyScreen::ShowSearch(const OnlinePlayerInfor& player, bool canShare) {
    reveal.Stop();
    for (Node* node : {Panel_JoinRoom, Panel_OtherPlayer, vs}) node->SetActive(false);
    for (Node* node : {Panel_InRoom, Panel_WaitOther, UI_Button_Back}) node->SetActive(true);
    ButtonShareChat->GetNode()->SetActive(canShare);
    SetShareEnabled(false);
    ShowEstimatedTime(std::nullopt);
    UI_MyPlayerInfor->Show(player, true);
    Layout* card = UI_MyPlayerInfor->GetNode()->Get<Layout>();
    Tweens::StopAll(*card);
    card->SetOffset({});
}

void LobbyScreen::ShowStatus(const char* key) {
    status = Translate(key);
    Update();
}

void LobbyScreen::Update() {
    Text_Room_Status->text = WithRunningDots(status);
    // Beside the two players there is nothing to press, so a finger that comes down there steers in the match.
    GetNode()->GetOrAdd<FadingGroup>()->blocksTouches = !IsShowingOpponent();
}

void LobbyScreen::ShowEstimatedTime(std::optional<float> seconds) {
    Text_Room_estimateTime->GetNode()->SetActive(seconds.has_value());
    int whole = static_cast<int>(seconds.value_or(0));
    Text_Room_estimateTime->text =
        Translate("Estimated time") + FormatText(": {0:00}:{1:00}", {whole / 60, whole % 60});
}

void LobbyScreen::ShowOpponent(const OnlinePlayerInfor& opponent) {
    if (!IsShowingOpponent()) reveal = StartCoroutine(RevealOpponent());
    UI_OtherPlayerInfor->Show(opponent, false);
}

Coroutine LobbyScreen::RevealOpponent() {
    HideBackButton();
    Panel_WaitOther->SetActive(false);
    Panel_OtherPlayer->SetActive(true);
    SoundManager::Instance().PlaySound(foundSound, 1, 1);
    Slide(UI_MyPlayerInfor->GetNode(), 0, -ownCardDrop, Ease::InOutQuad);
    co_await Slide(Panel_OtherPlayer, dropHeight, 0, Ease::OutBack);

    vs->SetActive(true);
    vs->SetLocalScale(1.8f);
    co_await TweenLocalScale(vs, 1, versusTime, {.ease = Ease::InQuad});
    SoundManager::Instance().PlaySound(versusSound, 1, 1);
    Shake(vs->Child(size_t{0}), 14, 0.35f);
    flash->alpha = 0.45f;
    TweenAlpha(flash, 0, 0.4f);
}
