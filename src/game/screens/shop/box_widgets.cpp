/*
 * Dresses a loot box and its open button for a given box type. StyleOf turns the box's rarity into
 * the word used in sprite paths, and LootBoxes supplies the ship, the price and whether opening is
 * free.
 */
#include "game/screens/shop/box_widgets.h"

#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/screens/hangar/craft.h"
#include "game/session/shop/loot_boxes.h"

std::string StyleOf(BOX_TYPE box) {
    // The rarity is used as an index without a range check, so the order must match its enum, and
    // a new rarity needs an entry here.
    constexpr const char* styles[] = {"classic", "rare", "epic"};
    return styles[static_cast<size_t>(LootBoxes::RarityOf(box))];
}

void BoxView::ChangeViewBox(BOX_TYPE box) {
    for (const char* part : {"glow", "body", "contents-light", "lid"})
        parts->Child(part)->Get<Sprite>()->SetPicture("Menu/Boxes/" + StyleOf(box) + "/" + part);
    face->GetNode()->SetActive(box != BOX_TYPE::CLASSIC_BOX);
    // A classic box has no face, so no ship is looked up for it and the hidden sprites keep their
    // old pictures.
    if (box == BOX_TYPE::CLASSIC_BOX) return;
    face->SetPicture("Screens/Hangar/Parts/box_face_" + StyleOf(box));
    ship->SetPicture(Craft::Ship(LootBoxes::ShipOf(box)).portraits.front());
}

void OpenBoxButton::Show(BOX_TYPE box) {
    bool isFree = LootBoxes::IsFree(box, count);
    title->text = isFree ? UILocalization::GetLocalizedValue("txt_num_free_box", count)
                         : UILocalization::GetLocalizedValue(count == 1 ? "btn_open_one" : "btn_open_five");
    price->GetNode()->SetActive(!isFree);
    price->Show(ItemSupplyTypeCurrency::Crystal, LootBoxes::Price(count));
    const int boxes = Save().GetNumberSupplyBox();
    // The badge belongs to the button for one box and appears from two free boxes on: with 3 it
    // shows "3", with 1 the title says enough.
    freeBoxes->GetNode()->Parent()->SetActive(isFree && count == 1 && boxes > 1);
    freeBoxes->text = std::to_string(boxes);
}

void OpenBoxButton::SetPrimary(bool isPrimary) {
    constexpr Color ink{0.04f, 0.055f, 0.1f}, white{0.96f, 0.97f, 1};
    GetNode()->Get<Sprite>()->SetPicture(isPrimary ? "Menu/Parts/button_primary" : "Menu/Parts/button_secondary");
    glint->SetActive(isPrimary);
    title->color = isPrimary ? ink : white;
    price->SetColor(title->color);
}

COMPONENT(BoxView)
COMPONENT(OpenBoxButton)
