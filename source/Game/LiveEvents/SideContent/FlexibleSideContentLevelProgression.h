#pragma once

#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"

namespace Tarrowby {

// The stages of side content as a world of levels. The event keeps the progress, so the setters have no effect.
class FlexibleSideContentLevelProgression final : public ILevelProgression {
public:
    explicit FlexibleSideContentLevelProgression(FlexibleSideContentGemModel &model) : gemModel(&model) {}

    // Leads the player to the event's stages.
    static void Enter(FlexibleSideContentGemModel &model);
    // Leads back to the main map, or to the rainbow run if the player has won all levels. 'model' may be null.
    static void Leave(FlexibleSideContentGemModel *model);
    // The event whose world the player is in; null in any other world.
    static FlexibleSideContentGemModel *CurrentGemModel();

    // Null once the event is gone. The world then has a single level.
    FlexibleSideContentGemModel *GemModel() const { return gemModel.Get(); }

    int32_t Type() const override { return WorldType::FLEXIBLE_SIDE_CONTENT; }
    int32_t CurrentLevel() const override { return gemModel ? gemModel->CurrentLevel() : 1; }
    void SetCurrentLevel(int32_t) override {}
    int32_t UnlockedLevel() const override { return gemModel ? std::min(CurrentLevel(), MaxLevel()) : 1; }
    void SetUnlockedLevel(int32_t) override {}
    int32_t MaxLevel() const override { return gemModel ? gemModel->MaxAvailableTiers() : 0; }
    // Chooses a random level at each call.
    std::string GetLevelBundleMapping(int32_t levelId) const override {
        return gemModel ? gemModel->GetRandomLevelFromTier(ToText(levelId)) : "";
    }
    ILevels &Levels() const override { return levels; }

private:
    Ref<FlexibleSideContentGemModel> gemModel;
    mutable UnstoredLevels levels;
};

}
