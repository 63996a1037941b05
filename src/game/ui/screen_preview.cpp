#include "game/ui/screen_preview.h"

#include "game/data/game_data.h"
#include "game/session/check_live_time.h"

namespace {

// A function, because previews register during static initialization.
std::vector<ScreenPreview>& Registry() {
    static std::vector<ScreenPreview> previews;
    return previews;
}

}   // namespace

void ScreenPreview::Prepare() const {
    DataKeeper& keeper = Save();
    for (int won = 1; won <= levelsWon; ++won) keeper.UpdateLevelProgress(won, true, true, won % 3 > 0, false, false);
    keeper.SetCurrentLevelUnlock(levelsWon);
    UIPlayerInfor::Instance()->SetCurrentLevel(level);
    UIPlayerInfor::Instance()->SetCurrentModePlay(mode);
    CheckLiveTime::isDailyGiftShowed = true;   // or the home screen's own popups would cover the preview
    if (prepare) prepare();
}

bool ScreenPreview::Register(ScreenPreview preview) {
    auto position = std::ranges::upper_bound(Registry(), preview.name, {}, &ScreenPreview::name);
    Registry().insert(position, std::move(preview));
    return true;
}

const std::vector<ScreenPreview>& ScreenPreview::All() { return Registry(); }

const ScreenPreview* ScreenPreview::Find(std::string_view name) {
    auto found = std::ranges::find(All(), name, &ScreenPreview::name);
    return found == All().end() ? nullptr : &*found;
}

const Node* PreviewPrefab(std::string_view path) { return Instantiate(path, Scene::Find("UICanvas")); }
