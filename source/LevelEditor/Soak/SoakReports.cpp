/*
 * Turns the statistics of a soak session into rows for the tables of levels, moves and scenarios,
 * and into batches for a Google sheet. The values for a row are gathered by name in a
 * SoakCachedData, from which SoakColumns::AddDataTableColumn() makes the fields, column by column.
 * Rows are shared pointers, held both here and by the tables, so a later result can be written
 * into a row that is already shown, followed by OnChanged(). New level rows wait in
 * queuedDataTableItems until a flush. SummarizeScenarios() has to run before
 * UpdateScenarioSummary(), which looks for its rows in ownScenarioRows.
 */
#include "LevelEditor/Soak/SoakReports.h"

#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Soak/PexlarConfigSoakTester.h"
#include "MatchGame/Levels/BlockGoal.h"

namespace LevelEditor {

using namespace MatchGame;
using SessionType = SoakTesterDefinition::SessionType;
using Report = SoakTesterDefinition::ReportTypeFlags;
using StatType = SoakGameStats::StatType;
using MoveStat = SoakMoveStats::StatType;
using Aggregate = AggregatableStats::AggregateType;

std::string SoakReports::ScenarioNameOr(std::string_view fallback) const {
    const SessionScenario *const scenario = session.currentScenario();
    return scenario ? scenario->name : std::string(fallback);
}

// The number of moves in the longest game, which bounds the loops over moves below. Shorter games
// return null from GetMoveStats() for the later moves.
static int32_t LongestGame(const SoakSession &session) {
    return static_cast<int32_t>(
        AggregatableStats::MaxStat(std::span<const SoakGameStats>(session.gameStatsList), StatType::MOVES_MADE));
}

// --- A row for each level ---

std::string SoakReports::WinRatesByMove() const {
    const List rates;
    // Never reset between moves, so each entry is the share of games won by that move at the
    // latest. Missing records and the unset value -1 count as 0 and can't lower the sum.
    float won = 0;
    for (int32_t move = 0; move < LongestGame(session); ++move) {
        for (const SoakGameStats &game : session.gameStatsList) {
            const SoakMoveStats *const stats = game.GetMoveStats(move);
            won += stats ? std::max(stats->GetStat(MoveStat::GAME_WON), 0.0F) : 0;
        }
        // Gives percent with two decimals: for 1 win in 3 games, 10,000 / 3 is rounded to 3333,
        // and the division by 100 makes it 33.33.
        rates.Add(std::nearbyint(won * 10'000.0 / session.gamesPlayed()) / 100);
    }
    return Json::Stringify(rates);
}

// Gathers the values of a summary row by name. The order matters, as a later step can overwrite an
// earlier one: the session's own numbers, the block counts, the custom summary call, and then the
// star scores.
SoakCachedData SoakReports::CacheSummary() {
    const SoakGameStats::GoalsLeftTexts left = session.GetGoalsLeftEach5Str();
    SoakCachedData cachedData{
        {"goalsLeft5Abs", left.absolute},
        {"goalsLeft5Pct", left.percent},
        {"totalAvailableMatches", session.GetSessionStat(StatType::AVAIL_MATCHES, Aggregate::Total)},
        {"totalMoves", session.GetSessionStat(StatType::MOVES_MADE, Aggregate::Total)},
        {"numValidGames",
         AggregatableStats::TotalCountStat(std::span<const SoakGameStats>(session.gameStatsList), StatType::MOVES_MADE,
                                           [](float moves) { return moves >= 0; })},
        {"scenarioName", ScenarioNameOr("-")}};
    CacheBlocksUsed(cachedData);
    if (definition->sessionType == SessionType::RunUntilWinLite)
        cachedData["winRateByMove"] = WinRatesByMove();

    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    if (config && config->rpcDefs.soakCustomSummaryInject.IsValid()) {
        // The call gets the map in a shared box, so it can add or change entries in place.
        // Afterwards the map is moved back.
        const auto shared = std::make_shared<SoakCachedData>(std::move(cachedData));
        config->rpcDefs.soakCustomSummaryInject.ExecuteStatic({Value::Box(&session), Value::Box(shared)});
        cachedData = std::move(*shared);
    }
    if (config && config->rpcDefs.calcStarScoresRPC.IsValid()) {
        const PexlarError scores = config->rpcDefs.calcStarScoresRPC.ExecuteStatic({Value::Box(&session)});
        const auto texts = scores.NoError() ? TryConvert<std::vector<std::string>>(scores.data) : std::nullopt;
        // Takes both texts or neither: a failed call, data of another type or a shorter list
        // leaves the entries as they were.
        if (texts && texts->size() > 1) {
            cachedData["1"] = (*texts)[0];
            cachedData["score db"] = (*texts)[1];
        }
    }
    const SessionScenario *const scenario = session.currentScenario();
    // A current scenario decides alone, even against the default of the configuration, which
    // counts only if there is no scenario.
    const bool usesRuntimeColors =
        scenario ? scenario->useRuntimeColorGenerator : config && config->soakTesterSetup.useRuntimeColorByDefault;
    const Ref<BoardStateDefinition> board =
        session.curLevelDef ? session.curLevelDef->ActiveBoardState() : Ref<BoardStateDefinition>();
    cachedData["Use Runtime Clr"] = usesRuntimeColors && board ? board->runtimeColorInfo.ToString() : "NO";
    return cachedData;
}

// Adds how often each block was used, taken from the first game of the session only. Without a
// game or recorded blocks, nothing is added or marked.
void SoakReports::CacheBlocksUsed(SoakCachedData &cachedData) const {
    if (session.gameStatsList.empty() || session.gameStatsList.front().blockUsageHistogram.empty())
        return;
    for (const auto &[name, count] : session.gameStatsList.front().blockUsageHistogram)
        cachedData[name] = count;
    // Blocks that a goal asks for are marked with a star.
    for (const BlockGoal &goal : session.curLevelDef->ActiveBoardState()->blockGoalSet.Goals()) {
        if (!goal.blockDetector || goal.blockDetector->blocks.empty())
            continue;
        const BlockDetector::Block &first = goal.blockDetector->blocks.front();
        // Marking turns the number into text: 12 becomes "12*". The IsText() check then keeps a
        // second goal for the same block from adding another star.
        const auto found = cachedData.find((first.definition ? first.definition->Id() : IdOf(first.modifier)).Text());
        if (found != cachedData.end() && !found->second.IsText())
            found->second = Convert<std::string>(found->second) + "*";
    }
}

// Builds a row with the active columns of the session type, or returns null if that type has no
// columns. The level's hash goes into the row, as SummarizeSession() uses it to recognize a
// repeated level.
SoakReports::Row SoakReports::CreateSummaryRow() {
    const auto columns = SoakColumns::summaryDB().find(definition->sessionType);
    if (columns == SoakColumns::summaryDB().end())
        return nullptr;
    const SoakCachedData cachedData = CacheSummary();
    auto row = std::make_shared<Norvex::PexlarDataTableItem>();
    row->hash = session.curLevelInfo.HashValue();
    for (const DataTableItem &column : columns->second) {
        if (!column.active)
            continue;
        // The prediction is stored in the session before the column is added. It is made only at
        // the last game of a scenario, and an existing one is kept.
        if (column.dataType == DataTableItem::ColType::WinRatesPrediction && session.isLastGameOfScenario &&
            !session.predictedWinRate)
            session.predictedWinRate = SoakColumns::PredictWinRate(session);
        SoakColumns::AddDataTableColumn(session, column, *row, cachedData, 0);
    }
    return row;
}

// Adds the row to the last waiting batch, or starts a new batch if the sheet, the tab or the
// columns differ. Only the last batch is compared, so the rows stay in the order in which they
// came.
void SoakReports::AddSheetRow(const Norvex::PexlarDataTableItem &row) {
    const GoogleSheetSoakSettings &settings = definition->googleSheetSoakSettings;
    SheetRows own;
    own.sheet.sheetId = settings.googleSheetId;
    own.sheet.tabName = settings.sheetNameOverride.empty() ? definition->Name() : settings.sheetNameOverride;
    own.columns = {"Session"};
    // The entry exists, because CreateSummaryRow() returns a row only for a session type with
    // columns. Inactive columns are skipped here as they are there, to keep headers and fields
    // aligned.
    for (const DataTableItem &column : SoakColumns::summaryDB()[definition->sessionType]) {
        if (column.active)
            own.columns.push_back(column.headerStr);
    }
    // Kept in the batch, because ReportToSheet() doesn't read the definition on its last call.
    own.maxRetryAttempts = settings.maxRetryAttempts;
    const SheetRows *const last = sheetRows.empty() ? nullptr : &sheetRows.back();
    if (!last || last->sheet.sheetId != own.sheet.sheetId || last->sheet.tabName != own.sheet.tabName ||
        last->columns != own.columns)
        sheetRows.push_back(std::move(own));
    std::vector<std::string> &texts = sheetRows.back().rows.emplace_back(1, settings.sessionName);
    for (const auto &field : row.fields)
        texts.push_back(field->ToString());
}

// Queues a row if the sheet is enabled, then writes the waiting batches once the batch interval
// has passed. With isLast, no row is added and the interval is ignored. Returns the problem of the
// last batch that failed, if any.
std::optional<std::string> SoakReports::ReportToSheet(bool isLast) {
    // On the last call, the definition may already be destroyed, since closing the soak tester's tab ends the session,
    // too.
    const GoogleSheetSoakSettings *const settings = isLast ? nullptr : &definition->googleSheetSoakSettings;
    if (const Row row = settings && settings->enabled ? CreateSummaryRow() : nullptr)
        AddSheetRow(*row);
    const auto now = std::chrono::steady_clock::now();
    const std::chrono::duration<float> pause = now - lastSheetWrite;
    if (sheetRows.empty() || (settings && pause.count() < settings->batchIntervalSeconds))
        return {};
    // Set whatever the result of the writes, so failed batches also wait for the interval before
    // the next attempt.
    lastSheetWrite = now;
    std::optional<std::string> problem;
    std::erase_if(sheetRows, [&](SheetRows &waiting) {
        const auto found = PexlarUtils::AppendGSheetRows(waiting.sheet, waiting.columns, waiting.rows);
        if (found)
            problem = found;
        // A batch leaves the queue when it is written or has failed too often. With
        // maxRetryAttempts = 2, it stays after the first and second failure, and the third drops
        // it with its rows.
        return !found || ++waiting.failedWrites > waiting.maxRetryAttempts;
    });
    return problem;
}

void SoakReports::ClearSummary() {
    levelRows.clear();
    summaryRows->Clear();
}

void SoakReports::SummarizeSession(bool forceNewRow) {
    if (!definition->IsCreateReportType(Report::Summary))
        return;
    const Row row = CreateSummaryRow();
    if (!row) {
        if (PexlarConfig *const workbench = PexlarConfig::Instance())
            workbench->ShowNotifyAutohide("Can't find mode definition: " +
                                          Convert<std::string>(Value(definition->sessionType)));
        return;
    }
    const Row last = levelRows.empty() ? nullptr : levelRows.back();
    // The same level again replaces the fields of its last row. Whether that object is still
    // queued or already in the table, it shows the new values. A new row is added only while the
    // Google sheet is disabled.
    if (!forceNewRow && last && last->hash == row->hash) {
        last->fields = std::move(row->fields);
        summaryRows->OnChanged();
    } else if (!definition->googleSheetSoakSettings.enabled) {
        levelRows.push_back(row);
        queuedDataTableItems.push_back(row);
    }
    // With a stride of 5, four new rows wait, and the fifth brings them all into the table.
    if (std::ssize(queuedDataTableItems) >= definition->summaryUpdateStride)
        FlushSummaryDataTableItems();
}

void SoakReports::FlushSummaryDataTableItems() {
    if (queuedDataTableItems.empty())
        return;
    summaryRows->BeginUpdate();
    // The queue goes in before the limit is applied, so the rows to be removed are already in the
    // table.
    for (Row &row : queuedDataTableItems)
        summaryRows->Add(std::move(row));
    const int32_t most = definition->maxSummaryLines;
    // Drops the oldest rows: with 12 rows and a limit of 10, the first two go. Zero or less means
    // no limit.
    for (; most > 0 && std::ssize(levelRows) > most; levelRows.pop_front())
        summaryRows->Remove(levelRows.front());
    summaryRows->EndUpdate();
    queuedDataTableItems.clear();
}

// --- A row for each move ---

void SoakReports::SummarizePerMove() {
    if (!definition->IsCreateReportType(Report::PerMove) || session.gameStatsList.empty())
        return;
    // The goals of the first game stand for the whole session: they give the total for the
    // percentages and the number of goals to show.
    const SoakGameStats::GoalAmounts &goals = session.gameStatsList.front().levelGoalCountMultiple;
    const auto allGoals = static_cast<float>(AggregatableStats::Sum(goals));
    const auto games = static_cast<float>(session.gamesPlayed());
    SoakCachedData cachedData{{"goalCount", ToText(static_cast<int32_t>(allGoals))},
                              {"scenarioName", ScenarioNameOr("")}};
    float won = 0;
    perMoveRows->BeginUpdate();
    for (int32_t move = 0; move < LongestGame(session); ++move) {
        // Starts at 0 instead of the default -1, because stats are added to it. Unset stats count
        // as 0 as well. A game that ended earlier adds nothing, but still counts in `games`.
        SoakMoveStats sum(0);
        for (const SoakGameStats &game : session.gameStatsList) {
            const SoakMoveStats *const stats = game.GetMoveStats(move);
            for (int32_t stat = 0; stats && stat < int32_t(MoveStat::Count); ++stat)
                sum.AddStat(MoveStat(stat), std::max(stats->GetStat(MoveStat(stat)), 0.0F));
        }
        const float left = sum.GetStat(MoveStat::GOALS_LEFT) / games;
        const float wonNow = sum.GetStat(MoveStat::GAME_WON) * 100 / games;
        // With 8 games, 1 win at the first move and 2 at the second give 12.5 and 25 for the
        // single moves, but 12.5 and 37.5 for this running total.
        won = std::clamp(won + wonNow, 0.0F, 100.0F);
        cachedData["moveNum"] = move + 1;
        cachedData["goalsLeftAbs"] = ToText(left, "N2");
        cachedData["goalsLeftPct"] = ToText(left / allGoals * 100, "N2");
        cachedData["winRatePerMove"] = ToText(wonNow, "N2");
        cachedData["winRateByMove"] = ToText(won, "N2");
        for (int32_t goal = 0; goal < SoakGameStats::MAX_NUM_GOALS; ++goal) {
            // Relies on the order of the enum: the stats of the four goals must stay next to each
            // other in both groups, so that GOALS_1 + 2 is GOALS_3.
            const float ownLeft = sum.GetStat(MoveStat(int32_t(MoveStat::GOALS_1) + goal)) / games;
            const float part = sum.GetStat(MoveStat(int32_t(MoveStat::GOALS_COMPLETE_RATIO_1) + goal)) * 100 / games;
            cachedData[ToText(goal)] =
                goal < std::ssize(goals) ? Format("{0:N1} ({1:N1}%)", std::max(ownLeft, 0.0F), part) : "N/A";
        }
        auto row = std::make_shared<Norvex::PexlarDataTableItem>();
        for (const DataTableItem &column : SoakColumns::perMoveTableDesc())
            SoakColumns::AddDataTableColumn(session, column, *row, cachedData, move);
        perMoveRows->Add(std::move(row));
    }
    perMoveRows->EndUpdate();
}

// --- Scenario summary ---

void SoakReports::SummarizeScenarios(const std::vector<std::string> &liveBoosters) {
    // Creates a row and remembers it for UpdateScenarioSummary(). The group becomes the row's
    // hash, which later tells mods from AB tests; the tag goes only to the "Item Name" column.
    const auto addRow = [&](const SoakCachedData &cachedData, int32_t logicalRow, const std::string &group,
                            const std::string &tag) {
        auto row = std::make_shared<Norvex::PexlarDataTableItem>();
        row->hash = group;
        for (const DataTableItem &column : SoakColumns::scenarioTableDesc())
            SoakColumns::AddDataTableColumn(session, column, *row, cachedData, logicalRow,
                                            column.headerStr == "Item Name" ? tag : "");
        ownScenarioRows.push_back(row);
        scenarioRows->Add(std::move(row));
    };
    const auto addItems = [&]<typename Item>(std::string_view group, const std::vector<Item> &items) {
        bool isFirst = true;
        for (const auto &item : items) {
            if (!item.Enabled())
                continue;
            // Items of the live configuration get a tag, by which their rows are found later, to show whether the
            // device has got them.
            std::string tag;
            if constexpr (std::derived_from<Item, PexlarDeviceGroupMarking::TavroItemInfo>)
                tag = item.itemId;
            // Only the first enabled item shows the name of its group. The rows after it leave
            // that cell empty, but still carry the group in their hash.
            addRow({{"0", std::exchange(isFirst, false) ? std::string(group) : ""}, {"1", item.ItemId()}}, 1,
                   std::string(group), tag);
        }
    };
    // The table isn't cleared here, only this list, so UpdateScenarioSummary() can't pick a row
    // from an earlier call.
    ownScenarioRows.clear();
    scenarioRows->BeginUpdate();
    for (SessionScenario &scenario : session.scenarioList) {
        // Changes the session's own scenarios, not just the report, and therefore comes before the
        // check of the report type.
        if (!definition->IsBlindMode()) {
            std::set<std::string> seen;
            std::erase_if(scenario.pregameBoosters, [&](const PreGameBoosterInfo &booster) {
                // An id enters `seen` only if its booster is enabled and live. So a disabled
                // booster doesn't displace a later, enabled one with the same id.
                return !booster.enabled || !std::ranges::count(liveBoosters, booster.itemId) ||
                       !seen.insert(booster.itemId).second;
            });
        }
        if (!definition->IsCreateReportType(Report::ScenariosUsed))
            continue;
        addRow({{"scenarioName", scenario.name}}, 0, "", "");
        if (scenario.deviceGroupMarking.enabled) {
            addItems(SessionScenario::ACTIVATED_MODS, scenario.deviceGroupMarking.activateMods);
            addItems(SessionScenario::ACTIVATED_AB_TESTS, scenario.deviceGroupMarking.activateAbTests);
        }
        addItems(SessionScenario::PGB, scenario.pregameBoosters);
        addItems(SessionScenario::POWERS, scenario.powers);
        addItems(SessionScenario::TUNING, scenario.tuningAdaptors);
        addItems(SessionScenario::CONFIG_OVERRIDES, scenario.configOverrides);
    }
    scenarioRows->EndUpdate();
}

// Writes the first label into the scenario's row and marks its mods and AB tests as valid or
// invalid, depending on whether `allowed` contains their ids. Without a matching row or a label,
// nothing changes. If several scenarios share a name, the first one's rows are updated.
void SoakReports::UpdateScenarioSummary(const SessionScenario &scenario, const std::vector<std::string> &labels,
                                        const SessionScenario::AllowedItems &allowed) {
    using Text = Norvex::GenericDataField<std::string>;
    constexpr std::string_view valid = ": Valid", invalid = ": Invalid";
    const auto cell = [](const Row &row, size_t column) {
        // Null if the row is too short or the field holds no text, so each use has to check for
        // it.
        return column < row->fields.size() ? dynamic_cast<Text *>(row->fields[column].get()) : nullptr;
    };
    const auto named = [&](const Row &row) {
        const Text *const name = cell(row, 0);
        return name && name->Value == scenario.name;
    };
    const auto header = std::ranges::find_if(ownScenarioRows, named);
    if (header == ownScenarioRows.end() || labels.empty())
        return;
    if (Text *const item = cell(*header, 2))
        item->Value = labels.front();
    for (auto row = header + 1; row != ownScenarioRows.end(); ++row) {
        // Text in the first cell marks the row of the next scenario, where the items of this one
        // end.
        if (const Text *const name = cell(*row, 0); name && !name->Value.empty())
            break;
        Text *const item = cell(*row, 2);
        const auto *const id = item ? std::any_cast<std::string>(&item->DataTag) : nullptr;
        if (!id)
            continue;
        const bool isMod = (*row)->hash == SessionScenario::ACTIVATED_MODS;
        if (!isMod && (*row)->hash != SessionScenario::ACTIVATED_AB_TESTS)
            continue;
        // A scenario may begin more than once, so an earlier result is removed.
        for (const std::string_view earlier : {valid, invalid}) {
            // The endings can't be confused: ": Invalid" doesn't end with ": Valid", since the
            // colon is compared, too. Without this step, a second start would show "name: Valid:
            // Valid".
            if (item->Value.ends_with(earlier))
                item->Value.resize(item->Value.size() - earlier.size());
        }
        item->Value += (isMod ? allowed.modsAllowed : allowed.abTestsAllowed).contains(*id) ? valid : invalid;
    }
    scenarioRows->OnChanged();
}

}
