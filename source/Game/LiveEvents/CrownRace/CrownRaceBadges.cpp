/*
 * Two badges show the race: one the progress towards the goal, the other what a win at the current
 * attempt would bring. The first leaves the counting to its base template and updates it once more
 * when the UI flow ends. The second asks the model for trophies and crown type and puts them into
 * a label and an image.
 */
#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/CrownRace/CrownRacePVPModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

class CrownRacePVPBadge final : public EventCountBadge<ICrownRacePVPModel, &ICrownRacePVPModel::EventProgress,
                                                       &ICrownRacePVPModel::EventProgressTotal> {
public:
    static void Describe(TypeDescription<CrownRacePVPBadge> type) { type.Base<EventCountBadge>(); }

protected:
    // Shows the next goal, since the popup with the ranking may have paid the chest of the previous goal.
    void OnUIFlowComplete() override {
        // The base class gets its turn after the update, so the new goal is already shown by then.
        UpdateProgress();
        EventCountBadge::OnUIFlowComplete();
    }
};

// Shows the trophies that a win at the current attempt earns.
class CrownRaceProgressBadge final : public BaseEventProgressBadge {
public:
    void Refresh() override {
        const auto *race = ModelAs<CrownRacePVPModel>();
        if (!race)
            return;
        std::string crownType;
        // This call fills crownType, so it must come before SetCrownImage.
        const int32_t trophies =
            race->GetNumTrophiesForAttempt(race->CurrentAttempt(), race->CurrentLevelDifficulty(), crownType);
        progressCountText->SetText(ToText(trophies));
        imageData->SetCrownImage(crownImage.Get(), crownType);
    }

    static void Describe(TypeDescription<CrownRaceProgressBadge> type) {
        using Self = CrownRaceProgressBadge;
        type.Base<BaseEventProgressBadge>().Fields<&Self::imageData, &Self::crownImage, &Self::progressCountText>();
    }

protected:
    // The slider before a game appears under the same condition as the progress for a win.
    bool CanShowContextPreGameSlider(Norvex::IEventModel &model) override { return CanShowWinProgress(model); }
    bool CanShowLoseProgress(Norvex::IEventModel &model) override {
        const auto *race = dynamic_cast<const ICrownRacePVPModel *>(&model);
        // The race's own check comes on top of the base class's. Any other model, or a race that
        // can't lose progress, gives false without asking the base class.
        return race && race->CanLoseProgress() && BaseEventProgressBadge::CanShowLoseProgress(model);
    }

private:
    Ref<ICrownRacePVPImageDataStateBinder> imageData;
    Ref<Image> crownImage;
    Ref<Label> progressCountText;
};

DESCRIBED_TYPE(CrownRacePVPBadge, "Tarrowby.CrownRacePVPBadge")
DESCRIBED_TYPE(CrownRaceProgressBadge, "Tarrowby.CrownRaceProgressBadge")

}
