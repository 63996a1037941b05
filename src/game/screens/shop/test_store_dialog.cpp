#include "game/core/ui_localization.h"
#include "game/data/static.h"
#include "game/services/upcalls.h"
#include "game/session/shop/packs.h"
#include "game/ui/back_handler.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/text.h"

// The sandbox store's payment sheet. It says that no money is taken.
class TestStoreDialog : public Component, public BackHandler {
public:
    static Node* Open(const std::string& productId, std::optional<int> walletCents,
                      std::function<void(bool isConfirmed)> answer) {
        Node* canvas = Instantiate("UI/Shop/TestStore");
        auto* dialog = canvas->Get<TestStoreDialog>();
        dialog->answer = std::move(answer);
        const ItemCrystalsPacksData* pack = ItemCrystalsPacksData::Find(productId);
        dialog->product->text = pack ? UILocalization::GetLocalizedValue(pack->name) : productId;
        dialog->price->text = Purchaser::ListPrice(productId);
        dialog->wallet->GetNode()->SetActive(walletCents.has_value());
        if (walletCents) dialog->ShowWallet(*walletCents, Purchaser::ListPriceInCents(productId));
        return canvas;
    }

    void ShowWallet(int cents, int priceCents) {
        wallet->text = UILocalization::GetLocalizedValue("txt_test_wallet", FormatText("${0:0.00}", {cents / 100.0}));
        if (cents < priceCents) wallet->color = Static::Parse("#FF7A8A");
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

    Text *product = nullptr, *price = nullptr, *wallet = nullptr;
    METHODS(Answer)
    PROPERTIES(Component, product, price, wallet)
};
COMPONENT(TestStoreDialog)

BIND_UPCALL(askTestPurchase,
            [](const std::string& productId, std::optional<int> walletCents, std::function<void(bool)> answer) {
                TestStoreDialog::Open(productId, walletCents, std::move(answer));
            })

static const Node* PreviewStore() {
    return TestStoreDialog::Open("trading_license_7", 350, [](bool) {});
}

SCREEN_PREVIEW(.name = "test_store", .open = PreviewStore)
