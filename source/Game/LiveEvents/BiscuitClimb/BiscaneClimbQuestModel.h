#pragma once

#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

namespace Tarrowby {

class BiscaneClimbSubQuestModel;
class ICurrency;

// The biscuit climb: a ladder of tiers, and for who has won enough of them, the champions' climb. Both are quests of
// their own (BiscaneClimbSubQuestModel), which are played one after the other. This one keeps the golden keys, which
// each won tier brings and which open the second, and what the player has been told.
class BiscaneClimbQuestModel final : public BaseStandardizedQuestModel, public virtual IBiscaneClimbQuestModel {
public:
    using SubQuestModelType = BiscaneClimbSubQuestType;

    // --- Its climbs; none where there is no such one ---

    IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(SubQuestModelType type) const override;
    IBiscaneClimbSubQuestModel *TryGetCurrentSubQuestModel() const override;
    IBiscaneClimbSubQuestModel *TryGetPreviouslyWonSubQuestModel() const override;
    bool ChampionClimbTimeIsNext() const override;
    bool ChampionClimbOnlyRunning() const override;
    std::string GetHumanReadableChampionClimbArrivesInTime() const override;

    // --- Golden keys ---

    // They are won only on the ladder, and only where there is something to open.
    bool GoldenKeysEnabled() const override;
    bool ChampionTierCurrencyUnlocked() const override {
        return InventoryGoldenKeysQuantity() >= CurrencyRequirement();
    }
    int32_t CurrencyRequirement() const override { return ConfigData<int32_t>("goldenKeysRequirement", 0); }
    ICurrency &GoldenKeysCurrency() const;
    int32_t InventoryGoldenKeysQuantity() const override;
    void SetInventoryGoldenKeysQuantity(int32_t value);
    // Never beyond what is needed.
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

    // --- As an event ---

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
    // The first that fits, in the order in which they are defined.
    template <typename Condition>
    BiscaneClimbSubQuestModel *FindClimb(Condition fits) const;
};

}
