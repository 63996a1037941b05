#pragma once

#include "game/services/online/gift_codes.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/input_field.h"

// An item and its amount in the list from which a gift code is made. Its node is named after the item.
class TestItSelect : public Component {
public:
    void Show(ITEM_NAME item);
    bool GetIsSelect() const { return mark->IsActive(); }
    int GetSumItem() const { return sumItem; }
    void ChangeSelect(bool isSelected);
    void SelectOnclick();

private:
    void Select(bool isSelected, int amount);

    Sprite* icon = nullptr;
    Node* mark = nullptr;
    Text* lbSumItem = nullptr;
    InputField* inputSumItem = nullptr;
    int sumItem = 0;
    METHODS(SelectOnclick)
    PROPERTIES(Component, icon, mark, lbSumItem, inputSumItem)
};

// A developer's screen for composing a gift code. It publishes nothing: the code is logged, for the operator to put
// into the published file.
class GiftCodeManager : public Component {
public:
    void CreateGiftCodeOnClick();
    // A "*" in the code makes it reusable, a "#" limits it to five uses.
    static Giftcode GenerateNewGifCode(std::string code, const std::string& content);

    void OnCreate() override;

private:
    Node* contentView = nullptr;
    InputField* inputCode = nullptr;
    PrefabPath ItemSelectTemp;
    METHODS(CreateGiftCodeOnClick)
    PROPERTIES(Component, contentView, inputCode, ItemSelectTemp)
};
