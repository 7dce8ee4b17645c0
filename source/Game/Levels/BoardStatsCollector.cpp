/*
 * Tallies what happens to blocks, combos, matches and powers in maps that are reset whenever a
 * level loads. The counts come either from board commands, to which it subscribes at level load,
 * or from direct calls by boards that report for themselves. Both ways end in the same maps, which
 * the getters read at any time. A win or a loss writes some of the counts to the player's state,
 * sends BoardStatsSaved and then stops the counting. How much is written depends on whether the
 * player levels up.
 */
#include "Game/Levels/BoardStatsCollector.h"

#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Mechanics/Matching/MatchCombos.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Culture.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

#include <set>

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

namespace {

// Keys under which the player's state stores counts of other things than blocks.
constexpr std::string_view COMBOS = "Combos";
constexpr std::string_view COMBOS_INFO = "CombosInfo";
constexpr std::string_view POWERS_INFO = "PowersInfo";

bool Contains(const std::vector<std::string> &names, const std::string &name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

void AnnounceUpdate() { Services::Event()->Dispatch<BoardStatsUpdated>(); }

}

BoardStatsCollector::BoardStatsCollector(const Config &config, User &user, ILevelManager &levelManager)
    : config(config), user(user), levelManager(levelManager) {
    // Enters all configured kinds and variants with a count of 0. CountSpawned and AddBroken look
    // a name up without inserting it, so a kind without an entry is ignored there.
    for (const Ref<BlockDefinition> &kind : config.blockDefinitions) {
        for (BlockCounts *counts : {&brokenBlocks, &spawnedBlocks, &tappedBlocks}) {
            Counts &variants = (*counts)[kind->Name()];
            for (const Ref<VariantDefinition> &variant : kind->VariantDefinitions())
                variants.emplace(variant->Name(), 0);
        }
    }
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::TutorialFinished>(this, &BoardStatsCollector::OnTutorialFinished);
    events->AddEventHandler<LevelLoadComplete>(this, &BoardStatsCollector::OnLevelLoaded);
    events->AddEventHandler<LevelPreWinEvent>(this, &BoardStatsCollector::OnLevelPreWin);
    events->AddEventHandler<LevelLoseEvent>(this, &BoardStatsCollector::OnLevelLost);
}

// --- Reading ---

int32_t BoardStatsCollector::Find(const Counts &counts, std::string_view name) {
    // Names that were never counted read as 0, and reading adds no entry. The maps compare with
    // std::less<>, so a string_view can be looked up without building a string.
    const auto found = counts.find(name);
    return found == counts.end() ? 0 : found->second;
}
int32_t BoardStatsCollector::Find(const BlockCounts &counts, std::string_view name, std::string_view variant) {
    const auto found = counts.find(name);
    return found == counts.end() ? 0 : Find(found->second, variant);
}
int32_t BoardStatsCollector::GetBlocksCollectedByName(std::string_view block, std::string_view variant) const {
    return Find(brokenBlocks, block, variant);
}
int32_t BoardStatsCollector::GetBlocksSpawnedByName(std::string_view block, std::string_view variant) const {
    return Find(spawnedBlocks, block, variant);
}
int32_t BoardStatsCollector::GetBlocksTappedByName(std::string_view block, std::string_view variant) const {
    return Find(tappedBlocks, block, variant);
}
int32_t BoardStatsCollector::GetDooberCollectedByName(std::string_view name) const {
    return Find(collectedDoober, name);
}
int32_t BoardStatsCollector::GetCombosByName(std::string_view name) const { return Find(combos, name); }

int32_t BoardStatsCollector::SumOfBroken(const std::vector<Ref<BlockDefinition>> &kinds) const {
    int32_t sum = 0;
    // Reads the sum that Add keeps under AnyVariant instead of going through the variants. A kind
    // that is listed twice is added twice.
    for (const Ref<BlockDefinition> &kind : kinds)
        sum += Find(brokenBlocks, kind->Name(), AnyVariant);
    return sum;
}

// --- Level start and end ---

template <typename Visitor>
void BoardStatsCollector::ForEachListener(Visitor visit) {
    // Both OnLevelLoaded and StopCounting go through this list, so a listener added here is
    // subscribed and also unsubscribed.
    visit(Delegate(this, &BoardStatsCollector::OnCreated));
    visit(Delegate(this, &BoardStatsCollector::OnSeekerDetached));
    visit(Delegate(this, &BoardStatsCollector::OnMorphed));
    visit(Delegate(this, &BoardStatsCollector::OnBroken));
    visit(Delegate(this, &BoardStatsCollector::OnCombo));
    visit(Delegate(this, &BoardStatsCollector::OnMatched));
    visit(Delegate(this, &BoardStatsCollector::OnCollected));
}

bool BoardStatsCollector::IsCounted() const {
    return !user.GetComponent<ILevelProgressionManager>()->IsSideContentActive();
}

void BoardStatsCollector::OnLevelLoaded(LevelLoadComplete &event) {
    // Runs before the checks below, so that a level that isn't counted doesn't show the numbers of
    // the level before it.
    Clear();
    isCounting = IsCounted();
    // Boards of the new engine themselves report what is to be counted.
    if (!isCounting || event.newEngine)
        return;
    BoardController &board = *levelManager.GetBoardController()->CurrentBoard();
    ForEachListener([&](const auto &listener) { board.Commands().Subscribe(listener); });
    // The listeners hear only commands that come after they subscribe, so blocks that are already
    // on the board are counted here as spawned.
    board.Board().ForEachBlock([this](const BlockModel &block) { CountSpawned(block); });
}

void BoardStatsCollector::Clear() {
    // Sets the block counts to 0 but keeps their keys, since CountSpawned and AddBroken accept
    // only names that have an entry. The maps below gain their keys on first use and can be
    // emptied.
    for (BlockCounts *counts : {&brokenBlocks, &spawnedBlocks, &tappedBlocks}) {
        for (auto &[name, variants] : *counts) {
            for (auto &[variant, count] : variants)
                count = 0;
        }
    }
    collectedDoober.clear();
    combos.clear();
    powers.clear();
    counters = {};
}

// Called when the level is won or lost: what happens on the board after that doesn't count.
void BoardStatsCollector::StopCounting() {
    // The flag stops CountBroken, CountCombo and CountMatch, which boards call directly. The
    // command listeners for blocks don't look at it, so they have to be unsubscribed as well.
    isCounting = false;
    BoardController &board = *levelManager.GetBoardController()->CurrentBoard();
    ForEachListener([&](const auto &listener) { board.Commands().Unsubscribe(listener); });
}

void BoardStatsCollector::OnLevelPreWin(LevelPreWinEvent &event) {
    if (!IsCounted())
        return;
    // Levelling up saves all broken blocks, combos and powers. Any other win saves only blocks for
    // events that also progress on levels already beaten.
    if (event.isLevelingUp)
        SaveAll();
    else
        SaveForCollections(&ICanProgressOnAlreadyBeatenLevels::CanProgressOnAlreadyBeatenLevels);
    // Handlers of BoardStatsSaved can still read the level's counts, because they are cleared only
    // when the next level loads.
    EndSaving(true, event.isLevelingUp);
    StopCounting();
}

void BoardStatsCollector::OnLevelLost(LevelLoseEvent &event) {
    if (!IsCounted())
        return;
    // A loss on any level but the unlocked one saves nothing and sends no BoardStatsSaved.
    // Counting stops in either case.
    if (event.levelNumber == user.UnlockedLevel()) {
        SaveForCollections(&ICanProgressOnLoss::CanProgressOnLoss);
        EndSaving(false, false);
    }
    StopCounting();
}

// --- Counting ---

void BoardStatsCollector::Add(Counts &counts, std::string_view variant, int32_t amount) {
    // Two blocks of one variant and one of another leave 2, 1 and, under AnyVariant, 3. Readers of
    // the sum depend on both lines being kept together.
    counts[std::string(variant)] += amount;
    counts[std::string(AnyVariant)] += amount;
}

void BoardStatsCollector::CountSpawned(const BlockModel &block) {
    // Only kinds from the configuration have an entry here. Of a block with several variants, the
    // first one decides where it is counted.
    const auto kind = spawnedBlocks.find(block.name.Text());
    if (kind == spawnedBlocks.end() || block.variants.empty())
        return;
    Add(kind->second, block.variants[0].name.Text(), 1);
    AnnounceUpdate();
}

void BoardStatsCollector::OnCreated(CreateBlock &command) {
    if (!command.ignoreForStats)
        CountSpawned(*command.block);
}

void BoardStatsCollector::OnMorphed(MorphBlock &command) {
    if (!command.options.ignoreForStats)
        CountSpawned(*command.newBlock);
}

void BoardStatsCollector::OnBroken(BreakBlock &command) {
    const BlockModel &block = *command.block;
    const BreakContext &context = command.breakContext;
    const bool isTapped = context.propertyCheck == Properties::Key::BreakableTap;
    // Adds one for each tapped break, whatever numStatsToAdd is, and also for blocks without
    // variants, which return below. With numStatsToAdd at 3, a tapped block raises this by 1 but
    // its tapped count by 3.
    counters.tappablesTapped += isTapped;
    if (block.variants.empty())
        return;
    const std::string &name = block.name.Text();
    const std::string &variant = block.variants[0].name.Text();
    // The index operator creates a missing entry, so taps are counted even for kinds that
    // AddBroken ignores.
    if (isTapped)
        Add(tappedBlocks[name], variant, context.numStatsToAdd);

    AddBroken(name, variant, context.targetDefinition, context.numStatsToAdd);
}

void BoardStatsCollector::AddBroken(std::string_view name, const std::string &variant, const BlockDefinition *kind,
                                    int32_t amount) {
    const auto counts = brokenBlocks.find(name);
    if (counts == brokenBlocks.end() || amount == 0)
        return;
    Add(counts->second, variant, amount);
    // A block with two included tags is counted three times: under its own name and under each
    // tag. A tag gets its entry on first use and can then be read and saved just like the name of
    // a block.
    if (kind) {
        for (const std::string &tag : kind->tags) {
            if (Contains(config.tagsToInclude, tag))
                Add(brokenBlocks[tag], variant, amount);
        }
    }
    AnnounceUpdate();
}

void BoardStatsCollector::CountBroken(std::string_view blockName, int32_t variantIndex) {
    const auto kind = std::ranges::find_if(
        config.blockDefinitions, [&](const Ref<BlockDefinition> &known) { return known->Name() == blockName; });
    // OnBroken needs no such check, since its listener is removed when counting ends. Calls from
    // boards can still arrive after that, or during a level that isn't counted.
    if (!isCounting || kind == config.blockDefinitions.end())
        return;
    // An index for which the kind has no variant counts nothing. Each call counts exactly one
    // block, and never a tap.
    if (const VariantDefinition *variant = (*kind)->TryGetVariant(std::max(variantIndex, 0)))
        AddBroken(blockName, variant->Name(), kind->Get(), 1);
}

void BoardStatsCollector::OnSeekerDetached(SeekerDetach &command) {
    // A tapped seeker counts as a tap only. The broken counts aren't touched here.
    if (!command.tapped)
        return;
    ++counters.tappablesTapped;
    Add(tappedBlocks[command.name.Text()], command.variantName, 1);
    AnnounceUpdate();
}

void BoardStatsCollector::OnCollected(CollectDoober &command) {
    // The count is kept under the name of the prototype's host, so without a prototype there is no
    // name to count under.
    if (!command.viewPrototype)
        return;
    collectedDoober[command.viewPrototype->Host()->Name()] += command.count;
    AnnounceUpdate();
}

void BoardStatsCollector::OnCombo(MadeCombo &command) {
    CountCombo(command.combo->block0->Name(), command.combo->block1->Name());
}

void BoardStatsCollector::CountCombo(const std::string &first, const std::string &second) {
    if (!isCounting)
        return;
    ++counters.combos;
    // Orders the two names so that a combo has one key whichever block comes first: "Rocket" with
    // "Bomb" and "Bomb" with "Rocket" both count as "BombRocket". Callers of GetCombosByName have
    // to join the names in the same order.
    ++combos[CompareCulture(first, second) <= 0 ? first + second : second + first];
    AnnounceUpdate();
}

void BoardStatsCollector::OnMatched(MatchedBlocks &command) { CountMatch(command.matchBlockData.matchType); }

void BoardStatsCollector::CountMatch(const std::string &shape) {
    if (!isCounting)
        return;
    ++counters.matches;
    // Contains yields 0 or 1 here. With the default lists, "T1" raises matches and ts, while a
    // shape found in no list raises matches alone.
    counters.squares += Contains(config.matchSquareTypes, shape);
    counters.fours += Contains(config.match4Types, shape);
    counters.fives += Contains(config.match5Types, shape);
    counters.ts += Contains(config.matchTTypes, shape);
    counters.ls += Contains(config.matchLTypes, shape);
    AnnounceUpdate();
}

void BoardStatsCollector::OnPower(std::string_view powerName) {
    ++powers[std::string(powerName)];
    AnnounceUpdate();
}

// --- Saving ---

namespace {

void AddTo(const Dictionary &saved, std::string_view key, int32_t amount) {
    // Adds to what earlier levels have saved: 12 and 3 become 15. A key without a readable number
    // starts from 0.
    saved.Set(key, Lenient<int32_t>(saved, key).value_or(0) + amount);
}

template <typename Counts>
void AddAllTo(const Dictionary &saved, std::string_view group, const Counts &counts) {
    // Returns before the group is created, so that no empty group is written to the player's
    // state.
    if (counts.empty())
        return;
    const Dictionary target = Lenient<Dictionary>(saved, group).value_or(Dictionary());
    saved.Set(group, target);
    for (const auto &[name, count] : counts)
        AddTo(target, name, count);
}

}

void BoardStatsCollector::SaveAll() {
    const Dictionary saved = user.GetComponent<Stats>()->Board();
    // Tags are saved here too, since they have entries among the broken blocks. So are zeros: a
    // configured kind that wasn't broken adds 0 to each of its variants. Spawned and tapped blocks
    // aren't saved.
    for (const auto &[name, variants] : brokenBlocks)
        AddAllTo(saved, name, variants);
    if (counters.combos > 0)
        AddTo(saved, COMBOS, counters.combos);
    AddAllTo(saved, COMBOS_INFO, combos);
    AddAllTo(saved, POWERS_INFO, powers);
}

template <typename Trait>
void BoardStatsCollector::SaveForCollections(bool (Trait::*accepts)() const) {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    // Without the event service nothing is added, but the callers still go on to EndSaving.
    if (!events)
        return;
    // Several events may collect the same kind of block. Its count is still saved only once.
    std::set<std::pair<std::string, std::string>> kinds;
    for (const IBaseCollectionEvent *event : events->GetEventsByType<IBaseCollectionEvent>()) {
        // Trait is deduced from the member function that the caller passes. An event that doesn't
        // implement that interface is left out, just like one that isn't active or declines.
        const auto *trait = dynamic_cast<const Trait *>(event);
        if (trait && event->IsActive() && (trait->*accepts)())
            kinds.emplace(event->ObjectType(), event->Variant());
    }
    // Writes just the variant that an event asks for, unlike SaveAll. If 4 blocks of that variant
    // broke, its saved count rises by 4, and the sum under AnyVariant rises only if an event asks
    // for AnyVariant itself.
    for (const auto &[kind, variant] : kinds)
        if (const int32_t count = GetBlocksCollectedByName(kind, variant); count > 0)
            AddAllTo(user.GetComponent<Stats>()->Board(), kind, Counts{{variant, count}});
}

void BoardStatsCollector::EndSaving(bool wonLevel, bool levelingUp) {
    // Comes before the event, so that its handlers find the changes already applied.
    user.ApplyChanges();
    BoardStatsSaved event;
    event.wonLevel = wonLevel;
    event.levelingUp = levelingUp;
    Services::Event()->Dispatch(event);
}

// --- Descriptions ---

void BoardStatsCollector::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::blockDefinitions, &Config::explosivenessBlocks, &Config::breakerDefinitions,
                &Config::tagsToInclude, &Config::matchSquareTypes, &Config::match4Types, &Config::match5Types,
                &Config::matchTTypes, &Config::matchLTypes>();
}
void BoardStatsCollector::Describe(TypeDescription<BoardStatsCollector> type) {
    type.Interface<IBoardStatsCollector>().Constructor<const Config &, User &, ILevelManager &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void BoardStatsCollectorInstaller::SetConfigurationObject() {
    // Passes on a copy, which stays valid independently of the installer's own config.
    Services().SetServiceConfigurationObject<IBoardStatsCollector>(
        std::make_shared<BoardStatsCollector::Config>(config));
}
void BoardStatsCollectorInstaller::Describe(TypeDescription<BoardStatsCollectorInstaller> type) {
    type.Base<AbstractServiceInstaller<IBoardStatsCollector, BoardStatsCollector>>()
        .Fields<&BoardStatsCollectorInstaller::config>();
}
DESCRIBED_TYPE(BoardStatsCollector, "Tarrowby.BoardStatsCollector")
DESCRIBED_TYPE(BoardStatsCollectorInstaller, "Tarrowby.BoardStatsCollectorInstaller")

}
