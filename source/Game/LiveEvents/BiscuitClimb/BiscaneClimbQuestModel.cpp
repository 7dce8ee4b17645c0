/*
 * Finds the event's two climbs among its sub-quests and manages the golden keys that connect them.
 * The lookups go through FindClimb, so a climb that isn't found shows up as null, and the
 * questions built on it then answer false or with an empty text. Whether keys can be won depends
 * on the climb found as current, and the keys themselves lie in the player's inventory, not in
 * this quest's state. Activate clears the state for a new run and takes leftover keys.
 */
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbQuestModel.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbSubQuestModel.h"
#include "Game/Player/Inventory.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using enum BiscaneClimbSubQuestType;

// --- The two climbs ---

template <typename Condition>
BiscaneClimbSubQuestModel *BiscaneClimbQuestModel::FindClimb(Condition fits) const {
    for (const std::string &id : SubQuestIds()) {
        auto *climb = questModelManager().GetQuestById<BiscaneClimbSubQuestModel>(id);
        if (climb && fits(*climb))
            return climb;
    }
    return nullptr;
}

IBiscaneClimbSubQuestModel *BiscaneClimbQuestModel::TryGetSubQuestModelOfType(SubQuestModelType type) const {
    return FindClimb([type](const BiscaneClimbSubQuestModel &climb) { return climb.SubQuestModelType() == type; });
}

// An attempt that is locked, in progress, won or lost keeps its climb current even after its time
// is over. If the tiers come first in the definition, a won tier still waiting for its claim thus
// goes before a champions' climb that has already begun.
IBiscaneClimbSubQuestModel *BiscaneClimbQuestModel::TryGetCurrentSubQuestModel() const {
    return FindClimb([](const BiscaneClimbSubQuestModel &climb) {
        const EventTaskState state = climb.CurrentModelTaskState();
        return state == EventTaskState::Locked || state == EventTaskState::InProgress || state == EventTaskState::Won ||
               state == EventTaskState::Lost || climb.TimeIsActive();
    });
}

IBiscaneClimbSubQuestModel *BiscaneClimbQuestModel::TryGetPreviouslyWonSubQuestModel() const {
    return FindClimb(
        [id = PreviouslyWonSubQuestModelId()](const BiscaneClimbSubQuestModel &climb) { return climb.Id() == id; });
}

// Compares the ladder's OptInEndWonVal() with its end: with an end at 1,000, a value of 1,000
// counts and 999 doesn't. False unless the event has both climbs.
bool BiscaneClimbQuestModel::ChampionClimbTimeIsNext() const {
    const IBiscaneClimbSubQuestModel *ladder = TryGetSubQuestModelOfType(Tiers);
    return ladder && TryGetSubQuestModelOfType(Champion) && ladder->OptInEndWonVal() >= ladder->EndTimeMs();
}

bool BiscaneClimbQuestModel::ChampionClimbOnlyRunning() const {
    return TryGetSubQuestModelOfType(Champion) && !TryGetSubQuestModelOfType(Tiers);
}

std::string BiscaneClimbQuestModel::GetHumanReadableChampionClimbArrivesInTime() const {
    const IBiscaneClimbSubQuestModel *champions = TryGetSubQuestModelOfType(Champion);
    return champions ? TimeFormat::MillisecondsToStandardizedHumanReadable(champions->StartTimeMs() -
                                                                           DateTimeUtil::GetUnixTimeInMilliseconds())
                     : "";
}

// --- Golden keys ---

bool BiscaneClimbQuestModel::GoldenKeysEnabled() const {
    const IBiscaneClimbSubQuestModel *current = TryGetCurrentSubQuestModel();
    return current && current->SubQuestModelType() != Champion && TryGetSubQuestModelOfType(Champion);
}

ICurrency &BiscaneClimbQuestModel::GoldenKeysCurrency() const {
    return *inventory->GetCurrency(Store::Currencies::BISCANE_CLIMB_GOLDEN_KEYS);
}
int32_t BiscaneClimbQuestModel::InventoryGoldenKeysQuantity() const { return GoldenKeysCurrency().Quantity(); }
void BiscaneClimbQuestModel::SetInventoryGoldenKeysQuantity(int32_t value) { GoldenKeysCurrency().SetQuantity(value); }

// Without ignoreEnabledCheck, keys that can't be won at the moment are dropped. Above the limit
// the quantity is set instead of added to: with 3 required and 2 held, 2 more give 3, while 1 more
// is simply added, since 3 isn't above 3.
void BiscaneClimbQuestModel::IncrementGoldenKeysCount(int32_t count, bool ignoreEnabledCheck) {
    if (!ignoreEnabledCheck && !GoldenKeysEnabled())
        return;
    if (InventoryGoldenKeysQuantity() + count > CurrencyRequirement())
        SetInventoryGoldenKeysQuantity(CurrencyRequirement());
    else
        GoldenKeysCurrency().Add(count, "soft");
}

void BiscaneClimbQuestModel::ConsumeAllGoldenKeys() { GoldenKeysCurrency().Consume(InventoryGoldenKeysQuantity()); }

void BiscaneClimbQuestModel::Activate() {
    BaseStandardizedQuestModel::Activate();
    // The getters in the header read these flags under the same short names, so a name has to
    // change in both places.
    for (const std::string_view flag : {"sip", "scpf", "p"})
        SetStateData(flag, false);
    SetPreviouslyWonSubQuestModelId("");
    // Takes the golden keys only once, even if another device begins the same climb.
    PaidOnce::PayQuest(Id(), "begin", [this] { ConsumeAllGoldenKeys(); });
}

void BiscaneClimbQuestModel::Describe(TypeDescription<BiscaneClimbQuestModel> type) {
    type.Base<BaseStandardizedQuestModel>().Mark(
        EventSettings().Has<int32_t>("goldenKeysRequirement", "championAdAutoPopOffset"));
}
DESCRIBED_TYPE(BiscaneClimbQuestModel, "Tarrowby.BiscaneClimbQuestModel")

}
