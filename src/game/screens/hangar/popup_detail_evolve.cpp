#include "game/core/ui_localization.h"
#include "game/screens/hangar/craft_page.h"
#include "game/ui/dismissible_popup.h"
#include "game/ui/screen_preview.h"

static std::string ColoredRank(int form) {
    constexpr const char* colors[] = {"#3BB832", "#3BB8FF", "#B369FF", "#612BB8"};
    return std::string("<color=") + colors[std::min(form, 3)] + ">" + Craft::RankName(form) + "</color>";
}

// What unlocking or evolving a ship takes and gives. No screen opens it at present.
class PopupDetailEvolve : public DismissiblePopup<PopupDetailEvolve> {
public:
    void SetDelegate(CraftPage* page) { mTarget = page; }

    void SetDetailContent(int shipId) {
        idShip = shipId;
        Craft ship = Craft::Ship(shipId);
        title->text = lb_btnEvolve->text =
            UILocalization::GetLocalizedValue(ship.isOwned ? "txt_evolve" : "txt_unlock");
        if (!ship.isOwned) title->text = "NOT ENOUGHT REQUIREMENT";
        imgShip->SetPicture(ship.Portrait());
        lb_ranks->GetNode()->SetActive(ship.isOwned && !ship.IsLastForm());
        lb_ranks->text = ColoredRank(ship.form) + " > " + ColoredRank(ship.form + 1);
        lb_pieces->text = ship.IsLastForm() ? UILocalization::GetLocalizedValue("txt_tooltip_max_evolve")
                                            : std::to_string(ship.pieces) + "/" + std::to_string(ship.pieceCost);
        g_notEvolve->SetActive(!ship.CanAdvance() && !ship.IsLastForm());
        btnEvolve->SetActive(ship.CanAdvance());
    }

    void Evolve_OnClick() {
        if (mTarget) {
            mTarget->Select(idShip);
            mTarget->EvolveOnClick();
        }
        Close();
    }

private:
    Text *title = nullptr, *lb_ranks = nullptr, *lb_pieces = nullptr, *lb_btnEvolve = nullptr;
    Sprite* imgShip = nullptr;
    Node *g_notEvolve = nullptr, *btnEvolve = nullptr;

    Ref<CraftPage> mTarget;
    int idShip = 0;
    METHODS(Evolve_OnClick)
    PROPERTIES(DismissiblePopup, title, lb_ranks, lb_pieces, lb_btnEvolve, imgShip, g_notEvolve, btnEvolve)
};
COMPONENT(PopupDetailEvolve)

static const Node* PreviewDetail() {
    PopupDetailEvolve::GetInstance()->SetDetailContent(0);
    return PreviewPopup<PopupDetailEvolve>();
}

SCREEN_PREVIEW(.name = "hangar_evolve_detail", .open = PreviewDetail)
