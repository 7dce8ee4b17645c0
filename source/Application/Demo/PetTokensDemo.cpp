/*
 * Feeds made-up token counts to a group of cards and plays their animation, once on start and
 * again whenever Play is called. SampleTokens stands in for a quest model, so the cards need no
 * running quest.
 */
#include "Foundation/Describe.h"
#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"
#include "Game/Pets/Costumes/PetsTokenCard.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// So many tokens as a demo says.
class SampleTokens final : public IPetsTokenSubQuestModel {
public:
    SampleTokens(int32_t amount, float lastProgress, float progress, bool previouslyCompleted)
        : amount(amount), lastProgress(lastProgress), progress(progress), previouslyCompleted(previouslyCompleted) {}

    const std::vector<Owned<DataAsset>> &Components() const override { return NoComponents(); }
    // Only the amount, both progress values and the earlier completion come from the constructor.
    // The other answers are fixed or empty and just complete the interface.
    std::string Id() const override { return "tokens"; }
    bool IsActive() const override { return true; }
    int64_t TimeLeft() const override { return 3'600'000; }
    Dictionary ConfigTree() const override { return {}; }
    Dictionary Config() const override { return {}; }
    Dictionary StateObject() const override { return {}; }
    std::vector<std::string> SubQuestIds() const override { return {}; }
    QuestModelState State() const override { return QuestModelState::InProgress; }
    float Progress() const override { return progress; }
    bool PreviouslyCompleted() const override { return previouslyCompleted; }
    bool PreviouslyExpired() const override { return false; }
    bool CanMakeProgressOnLevelWin() const override { return true; }

    int32_t Amount() const override { return amount; }
    std::string ObjectType() const override { return ""; }
    std::string Variant() const override { return ""; }
    float LastProgress() const override { return lastProgress; }
    std::string TrackingKey() const override { return ""; }

private:
    const int32_t amount;
    const float lastProgress;
    const float progress;
    const bool previouslyCompleted;
};

// Plays the cards that tell of the pets' tokens after a level: one that fills up and begins anew, one without news,
// and one that grows.
class PetTokensDemo final : public Component {
public:
    void Play() {
        // Ends a run that is still going, or two routines would move the same cards at once. On
        // the first call the member is still a default routine.
        routine.Stop();
        // The first goes from 0.8 to 0.2 with an earlier completion, which reads as filling up and
        // starting over. The second stays at 0.4, and the third rises from 0.25 to 0.75.
        SampleTokens common(10, 0.8f, 0.2f, true), rare(5, 0.4f, 0.4f, false), epic(4, 0.25f, 0.75f, false);
        cards->Init({&common, &rare, &epic});
        const Routine next = cards->AnimateCardsRoutine();
        // Kept so that the next Play can stop this run.
        routine = next;
        StartRoutine(next);
    }

    static void Describe(TypeDescription<PetTokensDemo> type) {
        type.Base<Component>().Fields<&PetTokensDemo::cards>().Methods<&PetTokensDemo::Play>();
    }

private:
    void OnStart() override { Play(); }

    // Init has to come before AnimateCardsRoutine, as it gives the group the models to animate.
    Ref<PetsTokenCardGroup> cards;
    Routine routine;
};

}

DESCRIBED_TYPE(PetTokensDemo, "Tarrowby.PetTokensDemo")

}
