#include "game/screens/shop/trading_license_popup.h"

#include "game/core/out_game_sound.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/shop/trading_license.h"
#include "game/ui/coin_effect_controller.h"
#include "game/ui/screen_preview.h"
#include "platform/base/clock.h"

void TradingLicensePopup::OnEnable() {
    int owed = Save().NumberDayBonusSubscriptionPack();
    cells = RewardCell::Fill(*goods, TradingLicense::GoodsFor(owed));
}

void TradingLicensePopup::Claim_OnClick() {
    if (!TradingLicense::Claim().empty()) {
        for (const RewardCell* cell : cells) CoinEffectController::Play(cell->Item(), cell->GetNode()->WorldPosition());
        if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClaimCoin();
    }
    Dismiss();
}

void TradingLicensePopup::Dismiss() {
    Static::flags.indexShowPopupOnHome = 2;
    Close();
}

COMPONENT(TradingLicensePopup)

static void OweFiveDays() {
    TradingLicense::Start();
    Clock::Advance(5 * Clock::secondsPerDay);
}

SCREEN_PREVIEW(.name = "license_claim", .prepare = OweFiveDays, .open = PreviewPopup<TradingLicensePopup>)
