#include "game/pvp/battle/game_scene.h"

#include "game/battle/modes/game_controller.h"
#include "game/core/sound_manager.h"
#include "game/data/static.h"
#include "game/pvp/duel_message.h"
#include "game/pvp/duel_shorthands.h"
#include "game/pvp/match/online_game_controller.h"

COMPONENT(UIImageDot)
COMPONENT(OnlinePlayerScoreBarUI)
COMPONENT(GameScene)

using namespace duel;
using Status = PlayerOnlineStatus;

namespace {

constexpr float barTime = 1;         // s
constexpr double lastSeconds = 10;   // the clock pulses and ticks
constexpr float messageFontSize = 44, countDownFontSize = 104;

void Play(const AudioClip& sound) { SoundManager::Instance().PlaySound(sound, 1, 1); }

void Pop(Node* node, float scale) {
    Tweens::StopAll(*node);
    node->SetLocalScale(scale);
    TweenLocalScale(node, 1, 0.3f, {.ease = Ease::OutBack, .realTime = true});
}

}   // namespace

void UIImageDot::SetMax(int max) {
    while (std::cmp_less(GetNode()->ChildCount(), max))
        Instantiate(dot, GetNode())->Get<Sprite>()->SetPicture(image_Select);
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index)
        GetNode()->Child(index)->SetActive(std::cmp_less(index, max));
}

void UIImageDot::DrawnDot(int number) {
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
        Sprite* sprite = GetNode()->Child(index)->Get<Sprite>();
        const std::string& picture = std::cmp_less(index, number) ? image_Select : image_nonSelect;
        if (sprite->PictureName() == picture) continue;
        sprite->SetPicture(picture);
        Pop(sprite->GetNode(), 2.4f);
        Blink(sprite, 0.5f);
    }
}

float OnlinePlayerScoreBarUI::Ratio() {
    const OnlinePlayerProperties& other = Other();
    if (other.status == Status::Disconnect) return 1;
    const int mine = Me().infor.score, total = mine + other.infor.score;
    return total == 0 ? 0.5f : static_cast<float>(mine) / static_cast<float>(total);
}

void OnlinePlayerScoreBarUI::UpdateBar() {
    t.Stop();
    t = TweenValue(this, scoreBar->fillAmount, Ratio(), barTime, [this](float ratio) { scoreBar->fillAmount = ratio; });
}

void OnlinePlayerScoreBarUI::LateUpdate() {
    const Rect& rect = scoreBar->LocalRect();
    mark->SetLocalPosition({Lerp(rect.min.x, rect.max.x, scoreBar->fillAmount), rect.Center().y});
}

// The players

void GameScene::ShowPlayers() {
    myPlayerDataView->Show(Me().infor, true);
    otherPlayerDataView->Show(Other().infor, false);
    ui_dot_playerLive->SetMax(life);
    ui_dot_enemyLive->SetMax(life);
    ShowClock(OnlineGameData::Online_LevelTimeOut);
}

void GameScene::AddScore(int points) {
    score += points;
    myPlayerDataView->ShowScore(score);
    OnlineGameController::Instance()->HandleScoreMessage(score);
    scoreBar->UpdateBar();
}

void GameScene::SetLife(int value) {
    life = value;
    ui_dot_playerLive->DrawnDot(life);
    OnlineGameController::Instance()->ChangeCurrentPlayerLife(life);
}

void GameScene::ShowOpponent() {
    const OnlinePlayerProperties& other = Other();
    shownOtherScore = std::max(shownOtherScore, other.PlayerScore);
    otherPlayerDataView->ShowScore(shownOtherScore);
    otherPlayerDataView->SetDisconnect(other.status == Status::Disconnect);
    ui_dot_enemyLive->DrawnDot(other.PlayerLive);
    scoreBar->UpdateBar();
}

// Messages and the clock

void GameScene::ShowMessage(const std::string& text) {
    messageBanner->SetActive(!text.empty());
    ui_onlineMainText->text = text;
    ui_onlineMainText->fontSize = messageFontSize;
}

void GameScene::ShowCountDown(int seconds) {
    const std::string text = seconds > 0 ? std::to_string(seconds) : Translate("txt_duel_go");
    if (ui_onlineMainText->text == text) return;
    ShowMessage(text);
    ui_onlineMainText->fontSize = countDownFontSize;
    Pop(ui_onlineMainText->GetNode(), 1.6f);
    Play(seconds > 0 ? tickSound : goSound);
}

void GameScene::ShowClock(double seconds) {
    const int whole = static_cast<int>(std::max(seconds, 0.0));
    const std::string text = FormatText("{0:00}:{1:00}", {whole / 60, whole % 60});
    if (std::exchange(countDownTimeText->text, text) == text || seconds >= lastSeconds) return;
    Play(tickSound);
    if (clockPulse.IsRunning()) return;
    countDownTimeText->color = Static::Parse("#FF6B7AFF");
    clockPulse = TweenLocalScale(countDownTimeText->GetNode(), 1.2f, 0.5f,
                                 {.ease = Ease::InOutSine, .loops = 0, .loop = Loop::PingPong});
}

void GameScene::StopClock(double seconds) {
    ShowClock(seconds);
    clockPulse.Stop();
    countDownTimeText->GetNode()->SetLocalScale(1);
}

void GameScene::ShowLifeBonus(int bonus) {
    Text_LiveNum->text = std::to_string(life) + "X";
    Text_LiveScore->text = "= " + FormatAmount(bonus) + " " + Translate("Score");
    Panel_LiveCount->SetActive(true);
    Pop(Text_LiveScore->GetNode()->Parent(), 1.4f);
    Play(bonusSound);
    TweenValue(this, static_cast<float>(score), static_cast<float>(score + bonus), 1.5f,
               [this](float total) { myPlayerDataView->ShowScore(static_cast<int>(std::lround(total))); },
               {.delay = 1});
}

// The end

void GameScene::Freeze() {
    Time::SetScale(0);
    ShowMessage({});
    HideLifeBonus();
    if (surrenderQuestion) surrenderQuestion->OnClickCloseButton();
}

void GameScene::ActiveWinPanel(bool win) {
    OnlineGameData& match = Match();
    const OnlinePlayerProperties &me = match.MyPlayerProperties, &other = match.OtherPlayerProperties;
    const bool hasGivenUp = me.status == Status::Disconnect, isShipLost = !win || life < 1;
    if (isShipLost && !hasGivenUp) match.SetPlayerStatus(Status::EndGame);
    const bool hasWon =
        !isShipLost && !hasGivenUp && (me.infor.score >= other.infor.score || OnlineGameDataView::IsOpponentOut());
    match.MyPlayerUpdateValuesAfterMatch(hasWon);
    Log(FormatText("duel {0}: {1} to {2}, against {3}", {hasWon ? "won" : "lost", me.infor.score, other.infor.score,
                                                         match.isAI ? "a computer pilot" : "a player"}));
    Freeze();
    result->Show(hasWon, isShipLost);
}

// A duel can't be paused, so the match goes on behind the question.
bool GameScene::OnBack() {
    if (result->GetNode()->IsActive()) {
        result->MainMenu_OnClick();
    } else if (Me().status == Status::PlayGame && !GameController::Instance()->IsOver()) {
        surrenderQuestion = ConfirmBox::Setup()->AddMessageYesNo(
            Translate("Title"), Translate("txt_duel_surrender"), [] { OnlineGameController::Instance()->Surrender(); },
            {}, {}, {}, [this] { surrenderQuestion = nullptr; });
    }
    return true;
}
