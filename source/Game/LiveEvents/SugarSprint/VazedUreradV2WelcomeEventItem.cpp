/*
 * Fills the sprint's tile with the marker of the current race, the levels left and the timer. Bind
 * sets the marker and the levels, and UpdateTimerOnSecond writes the time. If the model is no
 * sprint, both leave the tile to the base class.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SharedAssets.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SprintMarker.h"
#include "Game/Welcome/WelcomeEventItem.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The tile of the sprint on the welcome screen.
class VazedUreradV2WelcomeEventItem final : public WelcomeEventItem {
    using Self = VazedUreradV2WelcomeEventItem;

public:
    void Bind() override {
        WelcomeEventItem::Bind();
        if (!Sprint())
            return;
        // The marker needs the full model, while the rest gets by with the interface. Without
        // marker or assets the tile still shows its texts.
        if (const auto *race = ModelAs<VazedUreradV2QuestModel>(); race && sprintMarker && sharedAssets)
            sprintMarker->SetupSimple(*race, *sharedAssets);
        // Emptied outside a running race, so that a tile bound again keeps no old number.
        ShowText(levelsLeftText,
                 Sprint()->TaskState() == EventTaskState::InProgress ? LevelsToGo(Sprint()->LevelsLeft()) : "");
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>().Fields<&Self::sprintMarker, &Self::sharedAssets, &Self::levelsLeftText>();
    }

private:
    IVazedUreradV2QuestModel *Sprint() const { return ModelAs<IVazedUreradV2QuestModel>(); }
    void UpdateTimerOnSecond() override {
        if (Sprint())
            ShowText(eventTimer, Sprint()->TimerText());
        else
            WelcomeEventItem::UpdateTimerOnSecond();
    }

    Ref<VazedUreradV2SprintMarker> sprintMarker;
    Ref<VazedUreradV2SharedAssets> sharedAssets;
    Ref<Label> levelsLeftText;
};
DESCRIBED_TYPE(VazedUreradV2WelcomeEventItem, "Tarrowby.VazedUreradV2WelcomeEventItem")

}
