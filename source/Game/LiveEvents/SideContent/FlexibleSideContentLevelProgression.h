#pragma once

#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"

namespace Tarrowby {

// The stages of such an event as a world of levels. The event keeps the progress: nothing that is set here changes it.
class FlexibleSideContentLevelProgression final : public ILevelProgression {
public:
    explicit FlexibleSideContentLevelProgression(FlexibleSideContentGemModel &model) : gemModel(&model) {}

    // The player sets out for its stages, and back to the main map, or at the end of the content to the rainbow run.
    static void Enter(FlexibleSideContentGemModel &model);
    // The event may be gone.
    static void Leave(FlexibleSideContentGemModel *model);
    // Of the world that the player is in; none in any other.
    static FlexibleSideContentGemModel *CurrentGemModel();

    // None once the event is gone. Then there is a single level.
    FlexibleSideContentGemModel *GemModel() const { return gemModel.Get(); }

    int32_t Type() const override { return WorldType::FLEXIBLE_SIDE_CONTENT; }
    int32_t CurrentLevel() const override { return gemModel ? gemModel->CurrentLevel() : 1; }
    void SetCurrentLevel(int32_t) override {}
    int32_t UnlockedLevel() const override { return gemModel ? std::min(CurrentLevel(), MaxLevel()) : 1; }
    void SetUnlockedLevel(int32_t) override {}
    int32_t MaxLevel() const override { return gemModel ? gemModel->MaxAvailableTiers() : 0; }
    // Drawn anew at each call.
    std::string GetLevelBundleMapping(int32_t levelId) const override {
        return gemModel ? gemModel->GetRandomLevelFromTier(ToText(levelId)) : "";
    }
    ILevels &Levels() const override { return levels; }

private:
    Ref<FlexibleSideContentGemModel> gemModel;
    mutable UnstoredLevels levels;
};

}
