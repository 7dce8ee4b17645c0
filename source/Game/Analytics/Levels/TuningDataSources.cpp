/*
 * Registers analytics fields about how difficulty was tuned, in two independent sources. The first
 * reports the modifiers in force in the hard delta adapter, the resulting change of moves taken
 * from the level's tuning record, and statistics about the user. The second builds nested
 * dictionaries from the board's record of moves and passes on the data of the DTS wrapper. Values
 * are worked out when a field is asked for, and a missing service, adapter or record leads to null
 * or a fixed number.
 */
#include "Game/Analytics/Levels/TuningDataSources.h"

#include "Game/Analytics/Levels/LoadedLevel.h"
#include "Game/Player/User.h"
#include "Game/Tuning/Dts/DTSWrapper.h"
#include "Game/Tuning/EveryoneHardDeltaTuningAdapter.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Difficulty/MBMAnalytics.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using MatchGame::EveryoneHardDeltaTuningData;
using Norvex::ServiceRef;

// Null where levels are not tuned, or not by this adapter.
static const EveryoneHardDeltaTuningAdapter *HardDeltaAdapter() {
    const ServiceRef<MatchGame::ILevelTuningManager> tuning;
    return tuning ? tuning->GetAdapter<EveryoneHardDeltaTuningAdapter>() : nullptr;
}

// Turns a modifier of the adapter into data by calling `tell`. Null while the modifier is not in force.
template <typename Modifier, typename Function>
static Dictionary HardDeltaModifier(std::optional<Modifier> EveryoneHardDeltaTuningAdapter::*member,
                                    const Function &tell) {
    // The pointer to member lets one function serve all modifiers. The first use of it tests
    // whether the optional holds a value, the second unwraps it, so `tell` runs only with a
    // modifier that exists.
    const EveryoneHardDeltaTuningAdapter *const adapter = HardDeltaAdapter();
    return adapter && adapter->*member ? tell(*(adapter->*member)) : Dictionary(nullptr);
}

EveryoneHardDeltaDataSource::EveryoneHardDeltaDataSource() {
    ProvideModifiers();
    ProvideStatistics();
}

void EveryoneHardDeltaDataSource::ProvideModifiers() {
    using Adapter = EveryoneHardDeltaTuningAdapter;
    Provide({"avgWinsModifier"}, [] {
        return HardDeltaModifier(&Adapter::currentAverageWinsModifier, [](const AverageWinsModifier &modifier) {
            return Dictionary{{"wins", modifier.wins}, {"change", modifier.change}};
        });
    });
    // The key "roundDuration" differs from the member roundsDuration. Renaming the member is
    // harmless, but changing the key changes the report.
    Provide({"purchaseModifier"}, [] {
        return HardDeltaModifier(&Adapter::currentPurchasesModifier, [](const PurchasesModifier &modifier) {
            return Dictionary{{"minPrice", modifier.minPrice},
                              {"roundDuration", modifier.roundsDuration},
                              {"change", modifier.change}};
        });
    });
    Provide({"newContentModifier"}, [] {
        return HardDeltaModifier(&Adapter::currentNewContentModifier, [](const NewContentModifier &modifier) {
            return Dictionary{{"newerThanHours", modifier.newerThanHours}, {"change", modifier.change}};
        });
    });
    Provide({"newSessionModifier"}, [] {
        return HardDeltaModifier(&Adapter::currentNewSessionModifier, [](const NewSessionModifier &modifier) {
            return Dictionary{{"roundDuration", modifier.roundsDuration}, {"change", modifier.change}};
        });
    });
    // Losses count as negative wins.
    Provide({"consecutiveWinsMoveChange"}, [] {
        // Null unless a wins modifier is in force. In that case it is reported and the losses are
        // not looked at.
        const Dictionary wins =
            HardDeltaModifier(&Adapter::currentConsecutiveWinsModifier, [](const ConsecutiveWinsModifier &modifier) {
                return Dictionary{{"wins", modifier.wins}, {"change", modifier.change}};
            });
        return wins ? wins
                    : HardDeltaModifier(&Adapter::currentConsecutiveLossesModifier,
                                        [](const ConsecutiveLossesModifier &modifier) {
                                            // The sign tells the two cases apart under one key:
                                            // after 3 losses "wins" is -3.
                                            return Dictionary{{"wins", -modifier.losses}, {"change", modifier.change}};
                                        });
    });
    // The misspelt "Modiification" below must stay, as those who read the reports know it.
    Provide({"levelMoveModifier"}, [] {
        // The tier is part of two of the keys. Tier 2 with period 5 gives "tier2Period" with the
        // value 5, so the keys change with the tier.
        return HardDeltaModifier(&Adapter::currentLevelMoveModifier, [](const Adapter::LevelMoveModifier &modifier) {
            return Dictionary{{"type", modifier.type},
                              {Format("tier{0}Period", modifier.tier), modifier.period},
                              {Format("tier{0}Modiification", modifier.tier), modifier.change}};
        });
    });
    // This field and the next come from the level's tuning record, not from the adapter, so they
    // describe the loaded level. Without a record this one reports 1 and the next 0.
    Provide({"cumulativeMoveModifier"}, [] {
        const auto *const tuning = LoadedLevel::Tuning<EveryoneHardDeltaTuningData>();
        return tuning ? Value(tuning->moveModifier) : Value(int32_t(1));
    });
    Provide({"cumulativeMoveCountDelta"}, [] {
        const auto *const tuning = LoadedLevel::Tuning<EveryoneHardDeltaTuningData>();
        return tuning ? tuning->moveCountDelta : 0;
    });
}

// Each field builds its own TuningStatistics when asked, so nothing is kept between requests.
void EveryoneHardDeltaDataSource::ProvideStatistics() {
    Provide({"avgWins"}, [] {
        // The configuration is needed as well as the adapter, because it holds the number of days
        // over which wins are averaged. If either is missing the average is reported as 0.
        const EveryoneHardDeltaTuningAdapter *const adapter = HardDeltaAdapter();
        return adapter && adapter->CurConfig() ? Value(TuningStatistics(*ServiceRef<User>(), nullptr)
                                                           .AverageWins(adapter->CurConfig()->avgWinsEvalDays))
                                               : Value(int32_t(0));
    });
    // This field and the two after it give 0 when there is no user.
    Provide({"purchasePrice"}, [] {
        const ServiceRef<User> user;
        return user ? TuningStatistics(*user, nullptr).LastPurchasePrice() : 0.0f;
    });
    Provide({"roundSincePurchase"}, [] {
        const ServiceRef<User> user;
        return user ? TuningStatistics(*user, nullptr).RoundsAfterLastPurchase() : 0;
    });
    Provide({"roundSinceNewSession"}, [] {
        const ServiceRef<User> user;
        return user ? TuningStatistics(*user, nullptr).RoundsPerSession() : 0;
    });
}

DTEDataSource::DTEDataSource() {
    Provide({"DTE"}, [] { return DTE(); });
    // Null when no wrapper is registered.
    Provide({"DTS"}, [] {
        const ServiceRef<IDTSWrapper> wrapper;
        return wrapper ? wrapper->GetRoundEndAnalyticsData() : Dictionary(nullptr);
    });
}

// The four sections are always present as keys, so readers find the same outer shape each time.
// Only the "GSMbMAnalytics" section depends on the level, and its value may be null.
Dictionary DTEDataSource::DTE() {
    // The two empty values keep their keys in the report although nothing fills them here.
    const Dictionary base{{"ver", "1.24"}, {"configVersion", Value()}, {"baseLvLJsonMod", Value()}};
    return {{"GSBaseAnalytics", base},
            {"GSMbMAnalytics", MoveByMove()},
            {"GameBaseAnalytics", Dictionary()},
            {"GameMbMAnalytics", Dictionary()}};
}

// What analytics report of each move in the level; null if the board doesn't record its moves.
Dictionary DTEDataSource::MoveByMove() {
    // Asks for the mechanic without checking that the player is in a level; a current board that
    // has it is enough.
    const auto *const mechanic = LoadedLevel::MechanicOf<MatchGame::MBMAnalytics>();
    const Dictionary moves = mechanic ? mechanic->MoveByMoveAnalyticsObj() : Dictionary();
    // This also covers a missing mechanic, which gave an empty dictionary above. Past this point
    // the mechanic is certain to exist, so it can be used below without another test. Keep the
    // check ahead of Set, which would make the dictionary non-empty.
    if (moves.IsEmpty())
        return nullptr;
    // All fields but the first are fixed, as no rule changes them yet.
    moves.Set("baseInfo", Dictionary{{"baseMovesGiven", mechanic->BaseMovesGiven()},
                                     {"suggEndProg", int32_t(0)},
                                     {"suggTableLength", int32_t(0)},
                                     {"errCT", ""},
                                     {"ic", int32_t(10000)},
                                     {"dc", int32_t(10000)},
                                     {"gc", int32_t(10)}});
    return moves;
}

// Only the base class is named, as this source implements no further interface.
void EveryoneHardDeltaDataSource::Describe(TypeDescription<EveryoneHardDeltaDataSource> type) {
    type.Base<AnalyticsDataSource>();
}
void DTEDataSource::Describe(TypeDescription<DTEDataSource> type) { type.Base<AnalyticsDataSource>(); }
DESCRIBED_TYPE(EveryoneHardDeltaDataSource, "Tarrowby.EveryoneHardDeltaDataSource")
DESCRIBED_TYPE(DTEDataSource, "Tarrowby.DTEDataSource")

}
