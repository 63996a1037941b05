#include "game/core/ui_localization.h"
#include "game/services/upcalls.h"
#include "game/session/shop/packs.h"
#include "game/ui/back_handler.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/text.h"

// The sandbox store's payment sheet. It says that no money is taken.
class TestStoreDialog : public Component, public BackHandler {
public:
    static Node* Open(const std::string& productId, std::function<void(bool isConfirmed)> answer) {
        Node* canvas = Instantiate("UI/Shop/TestStore");
        auto* dialog = canvas->Get<TestStoreDialog>();
        dialog->answer = std::move(answer);
        const ItemCrystalsPacksData* pack = ItemCrystalsPacksData::Find(productId);
        dialog->product->text = pack ? UILocalization::GetLocalizedValue(pack->name) : productId;
        dialog->price->text = Purchaser::ListPrice(productId);
        return canvas;
    }

    void Answer(bool isConfirmed) {
        if (!answer) return;
        GetNode()->Destroy();
        std::exchange(answer, nullptr)(isConfirmed);
    }

    bool OnBack() override {
        Answer(false);
        return true;
    }

private:
    std::function<void(bool)> answer;

    Text *product = nullptr, *price = nullptr;
    METHODS(Answer)
    PROPERTIES(Component, product, price)
};
COMPONENT(TestStoreDialog)

BIND_UPCALL(askTestPurchase, [](const std::string& productId, std::function<void(bool)> answer) {
    TestStoreDialog::Open(productId, std::move(answer));
})

static const Node* PreviewStore() {
    return TestStoreDialog::Open("trading_license_7", [](bool) {});
}

SCREEN_PREVIEW(.name = "test_store", .open = PreviewStore)
