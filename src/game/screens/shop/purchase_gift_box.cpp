#include "game/pvp/lobby/online_game_lobby_controller.h"
#include "game/screens/rewards/gift_item.h"
#include "game/session/shop/packs.h"
#include "game/ui/base_box.h"
#include "game/ui/screen_preview.h"
#include "platform/ui/button.h"

// Thanks for a purchase with more goods. They are already granted, so closing it loses nothing.
class PurchaseGiftBox : public BaseBox {
public:
    static PurchaseGiftBox* Open(const std::vector<UIReward>& goods) {
        auto* box = Instantiate("Dialog/Prefabs/Boxs/PurchaseGiftBox")->Get<PurchaseGiftBox>();
        box->gifts = GiftItem::Deal(*box->giftContainer, goods);
        return box;
    }

    void OnClickClaimButton() { StartCoroutine(Claim()); }

private:
    Coroutine Claim() {
        claimButton->SetInteractable(false);
        for (GiftItem* gift : gifts) gift->DoGetAnim();
        co_await RealSeconds(1);
        OnClickCloseButton();
    }

    std::vector<GiftItem*> gifts;

    Node* giftContainer = nullptr;
    Button* claimButton = nullptr;
    METHODS(OnClickClaimButton)
    PROPERTIES(BaseBox, giftContainer, claimButton)
};
COMPONENT(PurchaseGiftBox)

// Checks on the home screen whether a gift for a purchase is due.
class AddPurchaseFoUserError : public Component {
public:
    void Start() override { StartCoroutine(Grant()); }

private:
    Coroutine Grant() {
        co_await Until{[] { return !OnlineGameLobbyController::IsSearching(); }};
        if (std::vector<UIReward> goods = GrantPurchaseCompensation(); !goods.empty()) PurchaseGiftBox::Open(goods);
    }

    PROPERTIES(Component)
};
COMPONENT(AddPurchaseFoUserError)

static const Node* PreviewGiftBox() { return PurchaseGiftBox::Open({{ITEM_NAME::SPITFIRE_PIECES, 110}})->GetNode(); }

SCREEN_PREVIEW(.name = "purchase_gift", .open = PreviewGiftBox, .settleTime = 1.2f)
