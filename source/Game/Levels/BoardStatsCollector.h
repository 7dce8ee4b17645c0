#pragma once

#include "MatchGame/Levels/IBoardStatsCollector.h"

#include "Engine/Services/Launch/AssetInstaller.h"

#include <map>

namespace MatchGame {
class BlockDefinition;
class BlockModel;
class BoardController;
class BreakBlock;
class CollectDoober;
class CreateBlock;
class ILevelManager;
class MadeCombo;
class MatchedBlocks;
class MorphBlock;
class SeekerDetach;
struct LevelLoadComplete;
struct LevelLoseEvent;
struct LevelPreWinEvent;
}

namespace Tarrowby {

class User;

// Counts what happens on the board during a level, whichever engine plays it. When the level is won for the first time,
// the counts are added to those that the player keeps for ever.
class BoardStatsCollector final : public Target, public MatchGame::IBoardStatsCollector {
public:
    struct Config {
        // The kinds that are counted by name and variant.
        std::vector<Ref<MatchGame::BlockDefinition>> blockDefinitions;
        std::vector<Ref<MatchGame::BlockDefinition>> explosivenessBlocks;
        std::vector<Ref<MatchGame::BlockDefinition>> breakerDefinitions;
        // Broken blocks with one of these tags are also counted under the tag.
        std::vector<std::string> tagsToInclude;
        // The names of the shapes of matches.
        std::vector<std::string> matchSquareTypes{"Square"};
        std::vector<std::string> match4Types{"Row4", "Column4"};
        std::vector<std::string> match5Types{"Row5", "Column5"};
        std::vector<std::string> matchTTypes{"T1", "T2", "T3", "T4"};
        std::vector<std::string> matchLTypes{"L1", "L2", "L3", "L4"};
        static void Describe(TypeDescription<Config> type);
    };

    BoardStatsCollector(const Config &config, User &user, MatchGame::ILevelManager &levelManager);
    ~BoardStatsCollector() override { EndLife(); }

    int32_t GetBlocksCollectedByName(std::string_view blockName, std::string_view variantName) const override;
    int32_t GetBlocksSpawnedByName(std::string_view blockName, std::string_view variantName) const override;
    int32_t GetBlocksTappedByName(std::string_view blockName, std::string_view variantName) const override;
    int32_t GetDooberCollectedByName(std::string_view objectName) const override;
    int32_t GetCombosByName(std::string_view comboName) const override;
    int32_t GetNumBreakersCollected() const override { return SumOfBroken(config.breakerDefinitions); }
    int32_t TutorialsShown() const override { return counters.tutorialsShown; }
    int32_t TappablesTapped() const override { return counters.tappablesTapped; }
    int32_t CombosMade() const override { return counters.combos; }
    int32_t MatchesMade() const override { return counters.matches; }
    int32_t MatchSquaresMade() const override { return counters.squares; }
    int32_t Match4sMade() const override { return counters.fours; }
    int32_t MatchTLsMade() const override { return counters.ts + counters.ls; }
    int32_t Match5sMade() const override { return counters.fives; }
    int32_t Explosiveness() const override { return SumOfBroken(config.explosivenessBlocks); }
    void OnPower(std::string_view powerName) override;

    // Called by boards that report by themselves what happens on them. Blocks whose name blockDefinitions doesn't have
    // are ignored. A negative variantIndex counts as 0.
    void CountBroken(std::string_view blockName, int32_t variantIndex);
    void CountCombo(const std::string &first, const std::string &second);
    void CountMatch(const std::string &shape);

    static void Describe(TypeDescription<BoardStatsCollector> type);

private:
    using Counts = std::map<std::string, int32_t, std::less<>>;
    // By the name of the block, then of its variant.
    using BlockCounts = std::map<std::string, Counts, std::less<>>;
    struct Counters {
        int32_t tutorialsShown = 0;
        int32_t tappablesTapped = 0;
        int32_t combos = 0;
        int32_t matches = 0;
        int32_t squares = 0;
        int32_t fours = 0;
        int32_t fives = 0;
        int32_t ts = 0;
        int32_t ls = 0;
    };

    static int32_t Find(const Counts &counts, std::string_view name);
    static int32_t Find(const BlockCounts &counts, std::string_view name, std::string_view variant);
    // Adds to the variant, and to the sum of all variants.
    static void Add(Counts &counts, std::string_view variant, int32_t amount);
    int32_t SumOfBroken(const std::vector<Ref<MatchGame::BlockDefinition>> &kinds) const;

    // False for levels in the world of an event.
    bool IsCounted() const;
    void OnTutorialFinished() { ++counters.tutorialsShown; }
    void OnLevelLoaded(MatchGame::LevelLoadComplete &event);
    void OnLevelPreWin(MatchGame::LevelPreWinEvent &event);
    void OnLevelLost(MatchGame::LevelLoseEvent &event);
    void Clear();
    // Calls `visit` with the listener for each kind of command that is counted.
    template <typename Visitor>
    void ForEachListener(Visitor visit);
    void StopCounting();

    void CountSpawned(const MatchGame::BlockModel &block);
    void AddBroken(std::string_view name, const std::string &variant, const MatchGame::BlockDefinition *kind,
                   int32_t amount);
    void OnCreated(MatchGame::CreateBlock &command);
    void OnSeekerDetached(MatchGame::SeekerDetach &command);
    void OnMorphed(MatchGame::MorphBlock &command);
    void OnBroken(MatchGame::BreakBlock &command);
    void OnCombo(MatchGame::MadeCombo &command);
    void OnMatched(MatchGame::MatchedBlocks &command);
    void OnCollected(MatchGame::CollectDoober &command);

    void SaveAll();
    // Saves only the blocks that running collection events gather. Events for which `accepts` returns false are left
    // out.
    template <typename Trait>
    void SaveForCollections(bool (Trait::*accepts)() const);
    void EndSaving(bool wonLevel, bool levelingUp);

    const Config config;
    User &user;
    MatchGame::ILevelManager &levelManager;
    bool isCounting = false;
    BlockCounts brokenBlocks;
    BlockCounts spawnedBlocks;
    BlockCounts tappedBlocks;
    Counts collectedDoober;
    Counts combos;
    Counts powers;
    Counters counters;
};

class BoardStatsCollectorInstaller final
    : public Norvex::AbstractServiceInstaller<MatchGame::IBoardStatsCollector, BoardStatsCollector> {
public:
    static void Describe(TypeDescription<BoardStatsCollectorInstaller> type);

protected:
    void BindDependencies() override { Services().Bind<BoardStatsCollector>().NonLazy(); }
    void SetConfigurationObject() override;

private:
    BoardStatsCollector::Config config;
};

}
