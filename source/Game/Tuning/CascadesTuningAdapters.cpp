/*
 * Turns the first configuration entry that fits the player into a cascades record for the level.
 * Both adapters work alike: CurrentEntry checks payer and portal, then leaves new mechanics,
 * attempts, wins and level range to AdmitsToCascades, and Apply fills the record from the entry
 * found. They differ in where the wins come from: the first reads PlayStats, the second counts win
 * and loss events itself. If the chosen entry can't be used, Apply returns null and doesn't go on
 * to a later one.
 */
#include "Game/Tuning/CascadesTuningAdapters.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/PlayStats.h"
#include "Game/Player/User.h"

#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Whether the entry's conditions for new mechanics, attempts, wins in a row and levels are met. Callers check the
// others.
static bool AdmitsToCascades(const CascadesEntryBase &entry, const TunedPlayer &player, int32_t levelId, int32_t wins) {
    // On a level with new gameplay only newMechanicsDisallowed can reject the entry here, on other
    // levels only newMechanicsRequired. An entry with neither passes on both.
    if (LevelUtil::IsInLevelNewGameplay() ? entry.newMechanicsDisallowed : entry.newMechanicsRequired)
        return false;
    const int32_t attempts = player.progression.Levels()[levelId].FailedAttemptsToWin();
    // Both ends of a range are included. A maximum of 0 means no upper limit, and for attempts so
    // does a negative one. With minConsecutiveWins 2 and maxConsecutiveWins 0, a streak of 5
    // passes; with a maximum of 4 it doesn't.
    return wins >= entry.minConsecutiveWins && (entry.maxConsecutiveWins == 0 || wins <= entry.maxConsecutiveWins) &&
           attempts >= entry.minAttempts && (entry.maxAttempts < 1 || attempts <= entry.maxAttempts) &&
           player.IsInRangeOf(entry, levelId);
}

// Fills the fields that both kinds of record have in common. Record must have members of these
// names; each Apply adds the rest.
template <typename Record>
static std::shared_ptr<Record> CascadesRecordOf(const CascadesEntryBase &entry) {
    const auto record = std::make_shared<Record>();
    record->id = entry.id;
    record->spawnBlockCooldown = entry.spawnBlockCooldown;
    record->igbCooldown = entry.igbCooldown;
    record->desperateBuyCascades = entry.desperateBuyCascades;
    return record;
}

const CascadesGeneratorEntry *CascadesGeneratorTuningAdapter::CurrentEntry(int32_t levelId) const {
    return FirstEntry([&](const Entry &entry) {
        return player.IsPayerOf(entry, entry.lapsedPayerDays) && player.IsAtPortal(entry.openPortalKey) &&
               AdmitsToCascades(entry, player, levelId, player.user.GetComponent<PlayStats>()->ConsecutiveWins());
    });
}

std::shared_ptr<MatchGame::TuningData> CascadesGeneratorTuningAdapter::Apply(int32_t levelId) {
    const Entry *entry = CurrentEntry(levelId);
    // One of the two lists is enough. An entry with both empty can still be the chosen one, and
    // then the level gets no record.
    if (!entry || player.IsTooCloseToTheEnd(*entry, levelId) ||
        (entry->activationPointList.empty() && entry->conditionalActivationPointLists.empty()))
        return nullptr;
    const auto record = CascadesRecordOf<MatchGame::CascadesGeneratorTuningData>(*entry);
    record->postDBenabled = entry->postDBenabled;
    record->blockerHitCount = entry->blockerHitCount;
    record->activationPointList.assign(entry->activationPointList.begin(), entry->activationPointList.end());
    record->conditionalActivationPointLists.assign(entry->conditionalActivationPointLists.begin(),
                                                   entry->conditionalActivationPointLists.end());
    return record;
}

CascadesGeneratorV2TuningAdapter::CascadesGeneratorV2TuningAdapter() {
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &CascadesGeneratorV2TuningAdapter::OnLevelPreWin);
    events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &CascadesGeneratorV2TuningAdapter::OnLevelLose);
}

const CascadesGeneratorV2Entry *CascadesGeneratorV2TuningAdapter::CurrentEntry(int32_t levelId) const {
    // Worked out once for all entries. With no open portal the key is PORTAL_CLOSED, so an entry
    // can ask for a closed portal by that key, while an empty openPortalKey accepts either state.
    const INewMechanicsRevealQuestModel *portal = TunedPlayer::OpenPortal();
    const std::string portalKey = portal ? portal->OpenPortalBehaviorKey() : std::string(Entry::PORTAL_CLOSED);
    return FirstEntry([&](const Entry &entry) {
        return player.IsPayerOf(entry) && (entry.openPortalKey.empty() || entry.openPortalKey == portalKey) &&
               AdmitsToCascades(entry, player, levelId, consecutiveWins);
    });
}

std::shared_ptr<MatchGame::TuningData> CascadesGeneratorV2TuningAdapter::Apply(int32_t levelId) {
    const Entry *entry = CurrentEntry(levelId);
    const LevelDefinition *level = ServiceRef<ILevelDataPayload>()->GetLevelDefinition();
    if (!entry || !level || player.IsTooCloseToTheEnd(*entry, levelId))
        return nullptr;
    const int32_t difficulty = level->GetModel()->difficulty;
    // The level's difficulty is an index into data, so the range check has to come before the
    // element is read. An entry with two curves serves difficulties 0 and 1, and gives no record
    // for 2.
    if (!MatchGame::IsInside(difficulty, static_cast<int>(entry->data.size())) ||
        entry->data[difficulty].activationCurve.empty())
        return nullptr;
    const CascadesGeneratorV2Curve &curve = entry->data[difficulty];
    const auto record = CascadesRecordOf<MatchGame::CascadesGeneratorV2TuningData>(*entry);
    record->capCascadingPieces = curve.capCascadingPieces;
    record->limitCascades = curve.limitCascades;
    record->activationCurve.assign(curve.activationCurve.begin(), curve.activationCurve.end());
    return record;
}

DESCRIBED_TYPE(TuningAdapterDefinitionOf<CascadesGeneratorTuningAdapter>,
               "Tarrowby.CascadesGeneratorTuningAdapterDefinition")
DESCRIBED_TYPE(TuningAdapterDefinitionOf<CascadesGeneratorV2TuningAdapter>,
               "Tarrowby.CascadesGeneratorV2TuningAdapterDefinition")

}
