/*
 * Fills a list with a cell for each item that has a picture, and joins the selected cells into the
 * content of a gift code. A cell's selection is the visibility of its mark, and its amount is
 * sumItem. OnCreate makes the cells, SelectOnclick toggles one, and CreateGiftCodeOnClick collects
 * them, checks the input and logs the record from GenerateNewGifCode. A cell's node name ends up
 * in the content, so renaming the node changes the code.
 */
#include "game/screens/developer/gift_code_manager.h"

#include "game/data/config/ui_config.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/screen_preview.h"
#include "platform/base/clock.h"

namespace {

constexpr size_t CODE_LENGHT = 6;
constexpr int limitedUses = 5;
// 3600 days of 86,400,000 ms make 311,040,000,000 ms, too much for 32 bits, hence the ll suffix.
constexpr int64_t lifetime = 3600 * 86'400'000ll;   // ms
constexpr float toastTime = 3;                      // s

const std::string& PictureOf(ITEM_NAME item) {
    return UIConfig::Instance().GetItemConfig().GetSpriteItemWithName(item);
}

}   // namespace

void TestItSelect::Show(ITEM_NAME item) {
    GetNode()->name = EnumName(item);
    icon->SetPicture(PictureOf(item));
    ChangeSelect(false);
}

void TestItSelect::ChangeSelect(bool isSelected) {
    // Selecting a cell through here leaves its amount at 0, and CreateGiftCodeOnClick skips such a
    // cell. A positive amount comes from SelectOnclick.
    inputSumItem->Set("");
    Select(isSelected, 0);
}

void TestItSelect::SelectOnclick() {
    if (GetIsSelect()) return ChangeSelect(false);
    std::string digits = inputSumItem->Value();
    // Other characters are dropped, not rejected: "1,500" counts as 1500.
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    constexpr size_t maxDigits = 9;   // fits an int
    // No digits, or more than nine, count as 0 and leave the cell unselected. The limit also keeps
    // std::stoi from throwing on a number too large for an int.
    int amount = digits.empty() || digits.size() > maxDigits ? 0 : std::stoi(digits);
    if (amount > 0) Select(true, amount);
}

void TestItSelect::Select(bool isSelected, int amount) {
    mark->SetActive(isSelected);
    sumItem = amount;
    lbSumItem->text = std::to_string(amount);
}

void GiftCodeManager::OnCreate() {
    for (int number = 0; number < static_cast<int>(ITEM_NAME::NONE_ITEM); ++number) {
        const auto item = static_cast<ITEM_NAME>(number);
        if (!PictureOf(item).empty()) Instantiate(ItemSelectTemp, contentView)->Get<TestItSelect>()->Show(item);
    }
}

void GiftCodeManager::CreateGiftCodeOnClick() {
    std::string content;
    for (const TestItSelect* cell : contentView->GetAllInChildren<TestItSelect>()) {
        if (!cell->GetIsSelect() || cell->GetSumItem() <= 0) continue;
        // Cells named A and B with amounts 500 and 20 give "A-500;B-20".
        content += (content.empty() ? "" : ";") + cell->GetNode()->name + "-" + std::to_string(cell->GetSumItem());
    }
    CreateToastMessage& toast = CreateToastMessage::Instance();
    if (content.empty()) return toast.ShowMessage("Cần chọn ít nhất 1 Item để tạo gift code!", toastTime);
    if (inputCode->Value().size() < CODE_LENGHT)
        return toast.ShowMessage("Độ dài gift code phải có ít nhất 6 ký tự!", toastTime);
    Log(WriteRecord(GenerateNewGifCode(inputCode->Value(), content)).Write());
}

Giftcode GiftCodeManager::GenerateNewGifCode(std::string code, const std::string& content) {
    using enum GiftcodeType;
    // std::erase returns how many characters it removed, so each test both strips the mark and
    // picks the type: "AB*CDEF" becomes "ABCDEF" with MULTI_TIME. A "#" is looked for only if
    // there was no "*".
    const GiftcodeType type = std::erase(code, '*') ? MULTI_TIME : std::erase(code, '#') ? LIMIT_AMOUNT : ONE_TIME;
    const int64_t now = Clock::Milliseconds();
    return {.code = code,
            .type = type,
            .createdTime = now,
            .expiredTime = now + lifetime,
            .enable = true,
            .title = "CRYSTAL-GOLD",
            .content = content,
            .remain = type == LIMIT_AMOUNT ? limitedUses : 0};
}

COMPONENT(TestItSelect)
COMPONENT(GiftCodeManager)

SCREEN_PREVIEW(
        .name = "gift_code_manager", .open = [] { return PreviewPrefab("UI/GiftCode/GiftCodeManager"); })
