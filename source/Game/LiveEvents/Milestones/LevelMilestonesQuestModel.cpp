/*
 * Defines the milestone event and its tiers, along with two pieces of UI: the chest on a tier's
 * level and the text that names the next reward level. The event itself adds only a map view and a
 * list of pictures, while progress and reward levels come from AbstractProgressionQuest. The chest
 * knows no quest and goes by its own level number when IslandFlowComplete arrives. The text asks
 * the active event each time its component is enabled.
 */
#include "Game/EventKit/EventSettings.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/Milestones/AbstractProgressionQuest.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// An event that puts rewards along the map, with icons that designers set.
class LevelMilestonesQuestModel final : public AbstractProgressionQuest {
    using Self = LevelMilestonesQuestModel;

public:
    Norvex::View *MapView() const override { return mapView.Get(); }
    // The last picture is used for all later tiers, too.
    WeakReference MapSprite(int32_t tier) const override {
        // Both tests come before the index is worked out. A tier of -1 cast to size_t would become
        // a huge number and pick the last picture, and size() - 1 would wrap around for an empty
        // list. With 3 pictures, tier 1 gives index 1 and tier 7 gives min(7, 2) = 2.
        return mapSprites.empty() || tier < 0 ? WeakReference()
                                              : mapSprites[std::min(size_t(tier), mapSprites.size() - 1)];
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<AbstractProgressionQuest>().Fields<&Self::mapView, &Self::mapSprites>().Mark(EventSettings());
    }

private:
    Ref<Norvex::View> mapView;
    std::vector<WeakReference> mapSprites;
};
DESCRIBED_TYPE(LevelMilestonesQuestModel, "Tarrowby.LevelMilestonesQuestModel")

class LevelMilestoneSubQuestModel final : public AbstractProgressionSubquest {
public:
    static void Describe(TypeDescription<LevelMilestoneSubQuestModel> type) {
        type.Base<AbstractProgressionSubquest>().Mark(EventSettings());
    }
};
DESCRIBED_TYPE(LevelMilestoneSubQuestModel, "Tarrowby.LevelMilestoneSubQuestModel")

// The chest on the level of a tier. Once the airship has landed there, the chest leaves the map, and a popup opens it.
class MilestoneChest final : public Norvex::View, public IMapProgressView {
public:
    void Initialize(int32_t levelNumber, Norvex::IComponentHolder &) override {
        level = levelNumber;
        handlers.Add<IslandFlowComplete>(this, &MilestoneChest::OnIslandFlowComplete);
    }
    void PlayProgressionEffects() override {}

    static void Describe(TypeDescription<MilestoneChest> type) { type.Base<View>().Fields<&MilestoneChest::taken>(); }

private:
    void OnIslandFlowComplete() {
        // Each chest gets this event, so the level decides which one reacts. A chest on level 25
        // plays its clip only if UnlockedLevel() is exactly 25, not when it is 24 or 26.
        if (Norvex::ServiceRef<ILevelProgressionManager>()->UnlockedLevel() == level)
            taken->Play();
    }

    Ref<ClipPlayer> taken;
    int32_t level = 0;
    Norvex::BusHandlers handlers;
};
DESCRIBED_TYPE(MilestoneChest, "Tarrowby.MilestoneChest")

// Tells before a level where the next chest stands.
class MilestoneAhead final : public Component {
public:
    static void Describe(TypeDescription<MilestoneAhead> type) {
        type.Base<Component>().Fields<&MilestoneAhead::text, &MilestoneAhead::label>();
    }

private:
    void OnEnabled() override {
        // The return ends the loop at the first active event, so with two of them the second is
        // not mentioned. If none is active, the label keeps the text it had.
        for (const auto *quest :
             Norvex::ServiceRef<Norvex::IQuestModelManager>()->GetByType<AbstractProgressionQuest>())
            if (quest->IsActive())
                return label->SetText(Norvex::Services::Translation()->Translate(text, quest->NextRewardLevel()));
    }

    std::string text;
    Ref<Label> label;
};
DESCRIBED_TYPE(MilestoneAhead, "Tarrowby.MilestoneAhead")

}
