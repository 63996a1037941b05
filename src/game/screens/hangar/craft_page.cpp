/*
 * Runs the hangar page for ships and drones alike: a grid of cells, the chosen craft with its
 * figures, and the buttons that spend on it. Only the selected id is kept; Describe makes a fresh
 * snapshot whenever something is drawn or bought. Select and the events registered in Start lead
 * to UpdateUI, which redraws everything from such snapshots. The description board runs on its own
 * track: InfoOnClick animates its alpha, and LateUpdate places the craft by that value.
 */
#include "game/screens/hangar/craft_page.h"

#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/hangar/evolve_eff_controller.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/shop/shop_screen.h"
#include "game/ui/fader_scene.h"
#include "game/ui/popup_not_enought.h"
#include "game/ui/tooltips.h"
#include "game/ui/tut_focus_controller.h"
#include "game/ui/ui_tweens.h"

namespace {

constexpr int levelsPerTier = 15;
constexpr float lockedAlpha = 0.3f;
constexpr float unfoldTime = 0.2f, foldTime = 0.1f;       // s, of the description
constexpr float stageMargin = 20, minStageHeight = 170;   // canvas units
const TweenOptions bob{.ease = Ease::InOutSine, .loops = 0, .loop = Loop::PingPong};
const Color white = Static::Parse("#FFFFFF"), silhouette = Static::Parse("#05070F");
const Color onGold = Static::Parse("#0A0E1A"), onBlue = Static::Parse("#F4F8FF"),
            tooExpensive = Static::Parse("#FF7A8A");

std::string Ratio(int part, int whole) { return std::to_string(part) + "/" + std::to_string(whole); }

void OfferGold() {
    PopupNotEnought::Offer("txt_tooltip_not_enought_gold", "btn_gotoshop",
                           [] { ShopCrystalSupplyController::Open(ShopPage::Supplies); });
}

void OfferPieces() {
    PopupNotEnought::Offer("txt_tooltip_not_enought_piece", "btn_gotogacha",
                           [] { UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_GACHA); });
}

struct ButtonFace {
    std::string title, price;   // an empty price hides its row
    bool isPrimary = false, isTooExpensive = false;
};

// The button's node needs a sprite and the children Glint, Title and Price/Text, as none of them
// is checked.
void ShowFace(Button& button, const ButtonFace& face) {
    Node& node = *button.GetNode();
    node.Get<Sprite>()->SetPicture(face.isPrimary ? "Menu/Parts/button_primary" : "Menu/Parts/button_quiet");
    node.Child("Glint")->SetActive(face.isPrimary);
    node.Child("Price")->SetActive(!face.price.empty());
    Text &title = *node.Child("Title")->Get<Text>(), &price = *node.Child("Price/Text")->Get<Text>();
    title.text = face.title;
    title.color = face.isPrimary ? onGold : onBlue;
    price.text = face.price;
    // Falls back to the title's colour, which must therefore be set first.
    price.color = face.isTooExpensive ? tooExpensive : title.color;
}

}   // namespace

// Each 15 levels fill the bar once and then move on to the next picture. Level 37 is tier 2 with
// 7/15 filled, over the picture of tier 1; level 30 is tier 2 with an empty bar. Tiers beyond the
// list keep its last picture, so the list must not be empty.
void ProgressUpgrade::SetContentBar(int level) {
    auto picture = [&](size_t tier) { return listImgStatus[std::min(tier, listImgStatus.size() - 1)]; };
    int tier = level / levelsPerTier;
    img_pre_status->GetNode()->SetActive(tier > 0);
    if (tier > 0) img_pre_status->SetPicture(picture(tier - 1));
    img_cur_status->SetPicture(picture(tier));
    bar->Set(static_cast<float>(level % levelsPerTier) / levelsPerTier);
}

void CraftPage::Start() {
    for (int id = 0; id < Count(); ++id) {
        // Cells are added in the order of ids, and ShowCell relies on that when it looks up
        // cells[id].
        Node* cell = cells.emplace_back(Instantiate(cellPrefab, grid));
        cell->name = Describe(id).name;
        // The id is captured by value because the loop variable is gone by the time of a tap.
        cell->Get<Toggle>()->onChange = [this, id](bool) { Select(id); };
        TweenLocalY(cell->Child("CanEvolve/Arrows"), 8, 0.4f, bob);
    }
    for (size_t form = 0; form < formTabs->ChildCount(); ++form) {
        formTabs->Child(form)->Get<Toggle>()->onChange = [this, form](bool) {
            ShowDescription(static_cast<int>(form));
        };
    }
    TweenLocalY(portrait->GetNode()->Parent(), 8, 1.6f, bob);
    // At the level cap the button isn't interactable, so the hint hangs on the press and not on
    // the click. It appears only while evolving can still raise the cap; at the last form there is
    // nothing to advise.
    btn_level_up->onPress = [this](bool isPressed) {
        const Craft craft = Describe(selected);
        if (isPressed && craft.IsTopLevel() && !craft.IsLastForm())
            ShowToolTip(*btn_level_up->GetNode(), Translate("txt_tooltip_max_upgrade"));
    };
    // Gold, progress and language all affect several parts of the page, so each of these events
    // redraws the whole of it.
    for (EventID event : {EventID::UpdateUI, EventID::UpdateGoldAndRuby, EventID::CHANGE_LANG}) {
        RegisterListener(*this, event, &CraftPage::UpdateUI);
    }
    // Comes last, since drawing needs every cell to exist.
    Select(selected);
}

void CraftPage::OnEnable() {
    // Stopped before the board is folded, or a running animation would go on to open it again.
    unfolding.Stop();
    isBoardOpen = false;
    UnfoldBoard(0);
    // The first OnEnable can come before Start has made the cells; Start then does the selecting
    // itself.
    if (!cells.empty()) Select(selected);
}

void CraftPage::Select(int id) {
    selected = id;
    // Called before the redraw, so that whatever it changes is already in the snapshots.
    OnSelect(id);
    UpdateUI();
    Pop(portrait->GetNode(), 0.85f, 0.25f);
}

// Display

void CraftPage::UpdateUI() {
    for (int id = 0; id < Count(); ++id) ShowCell(id);
    Craft craft = Describe(selected);
    ShowPortrait(craft);
    ShowStats(craft);
    ShowLevelUpButton(craft);
    ShowEvolveButton(craft);
    // Returns to the present form, so a refresh also ends a look at another form's tab.
    ShowDescription(craft.form);
}

void CraftPage::ShowCell(int id) {
    Craft craft = Describe(id);
    Node& cell = *cells[id];
    Sprite &background = *cell.Get<Sprite>(), &icon = *cell.Child("Icon")->Get<Sprite>();
    background.SetPicture((craft.isDrone ? "Menu/Parts/cell_" : "Screens/Hangar/Parts/ship_cell_") +
                          craft.RarityName());
    icon.SetPicture(craft.Portrait());
    // A craft that isn't owned stays in the grid but faded, with a lock in place of its level.
    background.alpha = icon.alpha = craft.isOwned ? 1 : lockedAlpha;
    cell.Child("Level")->Get<Text>()->text = craft.isOwned ? Ratio(craft.level, craft.levelCap) : "";
    cell.Child("Lock")->SetActive(!craft.isOwned);
    cell.Child("Tick")->SetActive(craft.isFlown);
    cell.Child("CanEvolve")->SetActive(craft.CanAdvance());
    cell.Get<Toggle>()->Set(id == selected);
    // Tutorial pointers sit in every cell, and only those whose target is this id are switched on.
    for (auto* point : cell.GetAllInChildren<TutFocusController>()) {
        point->GetNode()->SetActive(IsTutorialTarget(point->Tutorial(), id));
    }
}

void CraftPage::ShowPortrait(const Craft& craft) {
    portrait->SetPicture(craft.Portrait());
    // Drones have no pilot, so the sprite keeps the picture it had.
    if (!craft.pilot.empty()) pilot->SetPicture(craft.pilot);
    portrait->color = pilot->color = craft.isOwned ? white : silhouette;
    stars->SetActive(craft.isOwned);
    for (int form = 0; Node* star = stars->Child(form); ++form) {
        // There is a star per form, lit up to the present one: form 1 of 4 shows two won and two
        // empty, and any stars beyond those are hidden.
        star->SetActive(form < craft.FormCount());
        star->Get<Sprite>()->SetPicture(form <= craft.form ? "Menu/Parts/star_won" : "Menu/Parts/star_empty");
    }
}

void CraftPage::ShowStats(const Craft& craft) {
    lb_name->text = craft.name;
    rarityChip->SetPicture("Screens/Hangar/Parts/chip_" + craft.RarityName());
    lb_rarity->text = Translate("txt_rarity_" + craft.RarityName());
    std::string rank = Craft::RankName(craft.form);
    lb_rank->text =
        craft.isOwned ? UILocalization::GetLocalizedValue("txt_evolve_rank", rank) : Translate("txt_locked");
    lb_power->text = UILocalization::GetLocalizedValue("lb_title_power", FormatAmount(craft.power));
    // The gain is promised only where a level can be bought: for an owned craft below its cap.
    lb_power_up_level->text = craft.isOwned && !craft.IsTopLevel() ? "+" + std::to_string(craft.powerGain) : "";
    levelGroup->SetActive(craft.isOwned);
    lb_level->text = UILocalization::GetLocalizedValue("txt_short_level", craft.level);
    progUpgrade->SetContentBar(craft.level);
}

// Only one of the two buttons is gold, and evolving comes first.
void CraftPage::ShowLevelUpButton(const Craft& craft) {
    btn_level_up->GetNode()->SetActive(craft.isOwned);
    // A lack of gold doesn't turn the button off, because the tap is what brings up the offer to
    // get more.
    btn_level_up->SetInteractable(!craft.IsTopLevel());
    bool canPay = Save().Gold() >= craft.goldCost;
    btn_level_up->sound = canPay ? "upgrade" : "upgrade_fail";
    if (craft.IsTopLevel()) return ShowFace(*btn_level_up, {.title = Translate("lb_level_max")});
    ShowFace(*btn_level_up, {.title = Translate("btn_upgrade"),
                             .price = FormatAmount(craft.goldCost),
                             .isPrimary = canPay && !craft.CanAdvance(),
                             .isTooExpensive = !canPay});
}

void CraftPage::ShowEvolveButton(const Craft& craft) {
    Node& button = *btn_evolve->GetNode();
    btn_evolve->SetInteractable(!craft.IsLastForm());
    // The bar shows only while pieces are missing; once there are enough, the button turns gold
    // instead.
    button.Child("Bar")->SetActive(!craft.IsLastForm() && !craft.CanAdvance());
    // Must return before the share is computed: a ship at its last form has a piece cost of 0,
    // which would be the divisor.
    if (craft.IsLastForm()) return ShowFace(*btn_evolve, {.title = Translate("txt_tooltip_max_evolve")});
    ShowFace(*btn_evolve, {.title = Translate(craft.isOwned ? "txt_evolve" : "txt_unlock"),
                           .price = Ratio(craft.pieces, craft.pieceCost),
                           .isPrimary = craft.CanAdvance()});
    // 30 pieces of 40 fill the bar to 0.75.
    button.Child("Bar")->Get<ProgressBar>()->Set(static_cast<float>(craft.pieces) /
                                                 static_cast<float>(craft.pieceCost));
    button.Child("Price/Icon")
        ->Get<Sprite>()
        ->SetPicture(UIConfig::Instance().GetItemConfig().GetSpriteItemWithName(craft.piece));
}

void CraftPage::ShowDescription(int form) {
    // Sets every tab, so exactly the one for this form is on, whether the call came from a tap or
    // from a refresh.
    for (int tab = 0; Node* node = formTabs->Child(tab); ++tab) node->Get<Toggle>()->Set(tab == form);
    // Forms count from 0 but the text keys from 1, so form 0 reads the key ending in 1.
    description->text = Translate(Describe(selected).descriptionKey + std::to_string(form + 1));
}

void CraftPage::InfoOnClick() {
    isBoardOpen = !isBoardOpen;
    unfolding.Stop();
    // Starts from the current alpha and not from an end, so a tap halfway through turns the
    // movement round without a jump.
    unfolding = TweenValue(this, board->alpha, isBoardOpen ? 1 : 0, isBoardOpen ? unfoldTime : foldTime,
                           [this](float share) { UnfoldBoard(share); }, {.ease = Ease::OutCubic});
}

// The description opens from the pilot's side, and the arrow turns with it.
void CraftPage::UnfoldBoard(float share) {
    // A share of 0 switches the node off altogether, while 0.5 gives a width of 0.6 and an arrow
    // turned by 90 degrees. The share is stored as alpha, from where InfoOnClick and LateUpdate
    // read it back.
    board->GetNode()->SetActive(share > 0);
    board->GetNode()->SetLocalScale(Vec2{std::lerp(0.2f, 1.0f, share), 1});
    board->alpha = share;
    infoArrow->SetLocalRotation(180 * share);
}

// Where there is room below the description, the craft moves there.
void CraftPage::LateUpdate() {
    // The plate must be placed by its top and the stage by its bottom, as both values are
    // dereferenced unchecked.
    const Layout& plate = *board->GetNode()->Get<Layout>();
    const float below = *plate.top + plate.height + stageMargin;
    // What remains between the description and the stage's lower edge. In a page 700 high, with
    // below at 270 and a bottom of 200, it is 230, which is over 170, so the craft moves down.
    const float room = GetNode()->Get<Layout>()->Size().y - below - *stage->bottom;
    // Follows the alpha, so the craft glides along as the board opens. With too little room both
    // ends are stageTop and it stays put.
    stage->top = std::lerp(stageTop, room >= minStageHeight ? below : stageTop, board->alpha);
}

// Spending. Every action reads the save again, so a second tap can't use the first one's price.

void CraftPage::LevelUpOnClick() {
    // Taken before the purchase, so powerGain is the gain of the level being bought and not of the
    // one after it.
    Craft craft = Describe(selected);
    // LevelUp is reached only for an owned craft below its cap, so its refusal is answered with
    // the offer of gold. This path doesn't call UpdateUI itself, so LevelUp has to bring about the
    // refresh.
    bool succeeds = craft.isOwned && !craft.IsTopLevel() && LevelUp(selected);
    if (succeeds) {
        PlayLevelUp(craft.powerGain);
    } else if (!craft.IsTopLevel()) {
        OfferGold();
    }
}

void CraftPage::PlayLevelUp(int powerGain) {
    levelUpFX->Play();
    Blink(portrait, 0.35f);
    for (Node* node : {portrait->GetNode(), lb_power->GetNode(), lb_level->GetNode()}) {
        Pop(node, 1.18f, 0.3f);
    }
    Node* rising = risingGain->GetNode()->Parent();
    // Quick taps would otherwise leave several animations moving the same node; the newest one
    // starts again from the bottom.
    Tweens::StopAll(*rising);
    risingGain->text = "+" + std::to_string(powerGain);
    // Lifts the text by 130 units and keeps it opaque for the first three quarters. It then fades:
    // at 0.9 the alpha is 0.4, at the end 0.
    auto rise = [this, rising](float t) {
        rising->SetLocalPosition({0, 130 * t});
        risingGain->alpha = std::min(1.0f, 4 * (1 - t));
    };
    TweenValue(rising, 0, 1, 0.9f, rise);
}

void CraftPage::EvolveOnClick() {
    Craft before = Describe(selected);
    // While the popup of the last step is open another tap is ignored, so it can't spend pieces on
    // a further form.
    if (before.IsLastForm() || EvolveEffController::IsOpen()) return;
    if (!before.CanAdvance()) return OfferPieces();
    if (before.isOwned) Evolve(selected);
    else Unlock(selected);
    UpdateUI();
    // Described anew, because the earlier snapshot still holds the form from before the step.
    EvolveEffController::GetInstance()->ShowPopup(Describe(selected));
}

void CraftPage::TryOnClick() {
    // Has to come before the change of screen, as the test flight depends on what is prepared
    // here.
    PrepareTestFlight(selected);
    FaderScene::Instance().GotoScreen(SCREEN_NAME::TESTSHIP);
}

COMPONENT(ProgressUpgrade)
