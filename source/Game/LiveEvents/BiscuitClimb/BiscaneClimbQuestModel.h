#pragma once

#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

namespace Tarrowby {

class BiscaneClimbSubQuestModel;
class ICurrency;

// The biscuit climb: a ladder of tiers, then the champions' climb. Each of the two is a quest of its own
// (BiscaneClimbSubQuestModel). This quest stores what the player has seen, and counts his golden keys: each won tier
// brings one, and enough of them open the champions' climb.
class BiscaneClimbQuestModel final : public BaseStandardizedQuestModel, public virtual IBiscaneClimbQuestModel {
public:
    using SubQuestModelType = BiscaneClimbSubQuestType;

    // --- The two climbs, or null ---

    IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(SubQuestModelType type) const override;
    IBiscaneClimbSubQuestModel *TryGetCurrentSubQuestModel() const override;
    IBiscaneClimbSubQuestModel *TryGetPreviouslyWonSubQuestModel() const override;
    bool ChampionClimbTimeIsNext() const override;
    bool ChampionClimbOnlyRunning() const override;
    std::string GetHumanReadableChampionClimbArrivesInTime() const override;

    // --- Golden keys ---

    // Whether golden keys can be won: only during the climb through the tiers, and only if the event has a champions'
    // climb for them to open.
    bool GoldenKeysEnabled() const override;
    bool ChampionTierCurrencyUnlocked() const override {
        return InventoryGoldenKeysQuantity() >= CurrencyRequirement();
    }
    int32_t CurrencyRequirement() const override { return ConfigData<int32_t>("goldenKeysRequirement", 0); }
    ICurrency &GoldenKeysCurrency() const;
    int32_t InventoryGoldenKeysQuantity() const override;
    void SetInventoryGoldenKeysQuantity(int32_t value);
    // Adds keys, up to the number that opens the champions' climb.
    void IncrementGoldenKeysCount(int32_t count, bool ignoreEnabledCheck);
    void ConsumeAllGoldenKeys();

    // --- What the player has seen and done ---

    int32_t ChampionAdAutoPopOffset() const override { return ConfigData<int32_t>("championAdAutoPopOffset", 0); }
    bool SeenInfoPopup() const override { return GetStateData<bool>("sip", false); }
    void SetSeenInfoPopup() override { SetStateData("sip", true); }
    bool SeenChampionPopupFlow() const override { return GetStateData<bool>("scpf", false); }
    void SetSeenChampionPopupFlow() override { SetStateData("scpf", true); }
    std::string PreviouslyWonSubQuestModelId() const { return GetStateData<std::string>("pwsid", ""); }
    void SetPreviouslyWonSubQuestModelId(const std::string &id) { SetStateData("pwsid", id); }
    bool Participated() const override { return GetStateData<bool>("p", false); }
    void SetParticipated() { SetStateData("p", true); }
    bool ChampionAdAutoPopSeen() const override { return GetStateData<bool>("championAdAutoPopSeen", false); }
    void SetChampionAdAutoPopSeen() override { SetStateData("championAdAutoPopSeen", true); }

    // --- Event interface ---

    void Activate() override;
    int64_t EndTimeMs() const override { return EndTime(); }
    FeaturedEventType IsFeatured() const override { return FeaturedEventType(7); }
    bool EventComplete() const override { return false; }
    void StartEvent() override {}
    void TerminateEvent() override {}
    Norvex::PlayerFacingStates CurrentState() const override { return Norvex::PlayerFacingStates::END; }
    bool MustPopOnActivate() const override { return false; }
    bool MustPopOnDeactivate() const override { return false; }
    bool HasTerminationBlockers() const override { return false; }

    static void Describe(TypeDescription<BiscaneClimbQuestModel> type);

private:
    // The first climb that meets the condition, in the order of their definition.
    template <typename Condition>
    BiscaneClimbSubQuestModel *FindClimb(Condition fits) const;
};

}
