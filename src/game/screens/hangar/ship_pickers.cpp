// Two alternative ship pickers, both built on swiping. No screen uses them at present.

#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/screens/hangar/craft.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/ui/dismissible_popup.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/layout.h"
#include "platform/ui/scroll_view.h"

namespace {

constexpr float unselectedScale = 0.8f;

// There is a page for each owned ship, in the order of the save.
int PageCount() { return Save().GetShipCount(); }
int ShipOnPage(int page) { return Save().GetListShips()[page].shipId; }

int SelectedPage() {
    for (int page = 0; page < PageCount(); ++page) {
        if (ShipOnPage(page) == Save().CurrentSelectedShipId()) return page;
    }
    return 0;
}

}   // namespace

// A carousel of the owned ships. The one in the centre is the selected ship.
class SliderSelectShip : public Component {
public:
    void Start() override {
        view->onPageChange = [](int page) {
            Save().SetCurrentSelectedShipId(ShipOnPage(page));
            AnalyticDataCollector::HomeSwipe();
        };
        RegisterListener(*this, EventID::UpdateUI, &SliderSelectShip::UpdateUI);
    }
    void OnEnable() override { UpdateUI(); }

private:
    void UpdateUI() {
        for (int page = view->PageCount(); page < PageCount(); ++page) {
            Craft ship = Craft::Ship(ShipOnPage(page));
            Node* item = Instantiate("UI/Hangar/CarouselItem", view->Content());
            item->Child("Picture")->Get<Sprite>()->SetPicture(ship.Portrait());
            item->Child("Name")->Get<Text>()->text = ship.name;
        }
        view->GetNode()->Get<Layout>()->UpdateLayout();
        view->ShowPage(SelectedPage(), ScrollView::ScrollMode::Instant);
    }

    PagedView* view = nullptr;
    PROPERTIES(Component, view)
};
COMPONENT(SliderSelectShip)

// A popup with a row of the owned ships, and the selected one's portrait and power above it.
class PopupSelectShip : public DismissiblePopup<PopupSelectShip> {
public:
    std::function<void()> callBackSelectShip;   // runs on OK

    void Start() override {
        for (int page = 0; page < PageCount(); ++page) AddCell(page);
        scrollShip->GetNode()->Get<Layout>()->UpdateLayout();
        scrollShip->onPageChange = [this](int page) { SelectPage(page); };
        SelectPage(SelectedPage());
    }

    void NextShip_OnClick() { SelectPage(std::min(SelectedPage() + 1, PageCount() - 1)); }
    void PreShip_OnClick() { SelectPage(std::max(SelectedPage() - 1, 0)); }
    void Ok_OnClick() {
        if (callBackSelectShip) callBackSelectShip();
        Close();
    }

private:
    void AddCell(int page) {
        Craft ship = Craft::Ship(ShipOnPage(page));
        Node* cell = Instantiate("UI/Hangar/ChoiceCell", scrollShip->Content());
        cell->Get<Sprite>()->SetPicture("Menu/Parts/cell_" + ship.RarityName());
        cell->Child("Icon")->Get<Sprite>()->SetPicture(ship.Portrait());
        cell->Child("Empty")->SetActive(false);
        cell->Get<Button>()->onTap = [this, page] { SelectPage(page); };
    }

    void SelectPage(int selected) {
        int id = ShipOnPage(selected);
        Save().SetCurrentSelectedShipId(id);
        Save().RemoveNewShipUnlocked(id);
        Craft ship = Craft::Ship(id);
        img_pre_ship->SetPicture(ship.Portrait());
        lb_power->text = UILocalization::GetLocalizedValue("lb_title_power", ship.power);
        for (int page = 0; Node* cell = scrollShip->Content()->Child(page); ++page) {
            cell->Child("Selected")->SetActive(page == selected);
            cell->Child("New")->SetActive(Save().IsNewShip(ShipOnPage(page)));
            TweenLocalScale(cell, page == selected ? 1 : unselectedScale, 0.2f);
        }
        scrollShip->ShowPage(selected);
    }

    PagedView* scrollShip = nullptr;
    Sprite* img_pre_ship = nullptr;
    Text* lb_power = nullptr;
    METHODS(NextShip_OnClick, PreShip_OnClick, Ok_OnClick)
    PROPERTIES(DismissiblePopup, scrollShip, img_pre_ship, lb_power)
};
COMPONENT(PopupSelectShip)

static void OwnThreeShips() {
    for (int id : {1, 2}) Save().AddUnlockShip(id, SHIP_NAME{id});
    Save().SetCurrentSelectedShipId(1);
}

// Returns only the centre item, because its neighbours are meant to run off the screen.
static const Node* PreviewCarousel() {
    return Instantiate("UI/Hangar/Carousel", Scene::Find("UICanvas"))->Child("View/Content")->Child(SelectedPage());
}

SCREEN_PREVIEW(.name = "hangar_ship_pages", .prepare = OwnThreeShips, .open = PreviewPopup<PopupSelectShip>)
SCREEN_PREVIEW(.name = "hangar_carousel", .prepare = OwnThreeShips, .open = PreviewCarousel)
