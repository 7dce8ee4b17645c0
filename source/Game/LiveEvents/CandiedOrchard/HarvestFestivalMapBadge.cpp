/*
 * Keeps a map badge's picture in step with the harvest's state. Each timer update runs the base
 * class first and then reads the model afresh, so nothing about the harvest is stored here between
 * updates. The exclamation mark and the fruit picture exclude each other, and while a level has to
 * be played the picture is hidden.
 */
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The harvest's badge on the map, which shows whether the fruit is growing or ripe. An exclamation mark reminds players
// who have put off the guide.
class HarvestFestivalMapBadge final : public BaseQuestBadge {
    using TaskState = HarvestSeasonMainQuestModel::TaskState;

public:
    static void Describe(TypeDescription<HarvestFestivalMapBadge> type) {
        using Self = HarvestFestivalMapBadge;
        type.Base<BaseQuestBadge>()
            .Fields<&Self::insertImage, &Self::ripeApple, &Self::unripeApple, &Self::exclamation>();
    }

protected:
    void UpdateQuestBadgeTimer() override {
        BaseQuestBadge::UpdateQuestBadgeTimer();
        SetImage();
    }

private:
    // Leaves everything as it is if the event's model is of another kind. The mark needs a guide
    // that is put off and no harvest so far, so after the first harvest the fruit is shown again.
    void SetImage() const {
        const auto *harvest = dynamic_cast<const HarvestSeasonMainQuestModel *>(EventModel());
        if (!harvest)
            return;
        const SnoozableQuestFtue *guide = harvest->QuestFtue();
        const bool isPutOff = guide && guide->IsSnoozed(harvest) && harvest->TotalHarvests() == 0;
        const TaskState state = harvest->CurrentTaskState();
        exclamation->SetActive(isPutOff);
        insertImage->Host()->SetActive(!isPutOff && state != TaskState::PlayLevel);
        if (!isPutOff && state != TaskState::PlayLevel)
            insertImage->SetSprite((state == TaskState::CanHarvest ? ripeApple : unripeApple).Get());
    }

    Ref<Image> insertImage;
    Ref<Sprite> ripeApple, unripeApple;
    Ref<SceneObject> exclamation;
};
DESCRIBED_TYPE(HarvestFestivalMapBadge, "Tarrowby.HarvestFestivalMapBadge")

}
