#pragma once

#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Levels/Goal.h"

#include <map>

namespace Hostside {
class Sprite;
}

namespace MatchGame {

class MechanicDefinition;

// Marks goals and rules that belong to one game mode.
class GameModeIndicator : public NamedAsset {
public:
    virtual std::string GameMode() const = 0;
};

// Measures a goal by the board instead of by what was collected.
class CustomGoalProgress : public NamedAsset {
public:
    virtual int32_t Progress(const BoardModel &board) const = 0;
};
// Counts all layers that the blocks of a kind still have.
class StackGoalProgress : public CustomGoalProgress {
public:
    Ref<BlockDefinition> blockDefinition;
    int32_t Progress(const BoardModel &board) const override;
    static void Describe(TypeDescription<StackGoalProgress> type);
};

// Says which blocks count for a goal, and what flies to its counter.
class BlockDetector : public NamedAsset {
public:
    struct Block {
        Ref<BlockDefinition> definition;
        Ref<ModifierDefinition> modifier;
        int32_t variantIndex = 0;
        bool anyVariant = false;
        // Whether a break counts as often as the block's data field GoalCount says. Otherwise it counts once, or once
        // for each layer.
        bool isSecondaryGoal = false;
        bool rcwCountAllVariants = false;
        Ref<Norvex::View> dooberPrototype;
        // The icon of the block's variant; null without one.
        Hostside::Sprite *Icon() const;
        static void Describe(TypeDescription<Block> type);
    };
    // Makes the blockDetectors look for these blocks instead of their own, but only in the mechanic or rule that has
    // this setting.
    struct Substitute {
        std::vector<Ref<BlockDetector>> blockDetectors;
        std::vector<Block> blocks;
        static void Describe(TypeDescription<Substitute> type);
    };
    using SubstituteMap = std::map<NameId, const std::vector<Block> *>;
    struct BlockOptionReference {
        WeakReference icon;
        WeakReference dooberPrototype;
        WeakReference legacyDooberPrototype;
        static void Describe(TypeDescription<BlockOptionReference> type);
    };

    // A detected block, and the doober that flies to the counter. Without a doober, the block doesn't count.
    struct Match {
        const Block *block = nullptr;
        const Norvex::View *doober = nullptr;
        explicit operator bool() const { return doober != nullptr; }
    };

    WeakReference icon;
    std::vector<Block> blocks;
    Ref<Norvex::View> dooberPrototype;
    Ref<Norvex::View> legacyDooberPrototype;
    bool hideCountInHud = false;
    // Counts blocks when they are created, not when they break.
    bool detectBlockCreate = false;
    std::string editorNameOverride;
    Ref<GameModeIndicator> gameModeIndicator;
    Ref<CustomGoalProgress> customProgress;
    Ref<MechanicDefinition> mechanicProgress;
    std::vector<BlockOptionReference> variantBlockOptions;

    // The detector's icon, or the one in variantBlockOptions that the configuration chooses. LoadIcon loads it through
    // the asset service, Icon at once.
    void LoadIcon(const Delegate<void(const Ref<Hostside::Sprite> &)> &onIconLoaded) const;
    Ref<Hostside::Sprite> Icon() const;
    // Loads the doober in the configured look. DooberPrototype then returns it to the board's rules, which can't load
    // anything.
    const Norvex::View *LoadDoober();
    const Norvex::View *DooberPrototype() const {
        return loadedDoober ? loadedDoober.Get() : ChooseDoober(dooberPrototype, legacyDooberPrototype);
    }
    const std::string &EditorName() const { return editorNameOverride.empty() ? Name() : editorNameOverride; }

    Match Detect(NameId name, int32_t variantIndex, const SubstituteMap *substitutes = nullptr) const;
    Match DetectModifier(NameId name, const SubstituteMap *substitutes = nullptr) const;
    // Whether the block or one of its live modifiers counts. detectedModifier gets the name of that modifier.
    bool Detect(const BlockModel &block, NameId &detectedModifier, const SubstituteMap *substitutes = nullptr) const;
    // Adds the depths on which the blocks lie, each once.
    void GatherDepths(std::vector<int32_t> &depths, const SubstituteMap *substitutes = nullptr) const;

    static void Describe(TypeDescription<BlockDetector> type);

private:
    const std::vector<Block> &BlocksWith(const SubstituteMap *substitutes) const;
    Match MatchOf(const Block &block) const;
    const WeakReference &ChosenIcon() const;

    Ref<Norvex::View> loadedDoober;
};

// A number of blocks of some kind that are still to be collected.
class BlockGoal : public Goal {
public:
    Ref<BlockDetector> blockDetector;
    int32_t count = 1;
    bool collectAll = false;
    // Whether the goal never reports that it is complete.
    bool lockComplete = false;

    BlockGoal() = default;
    BlockGoal(Ref<BlockDetector> detector, int32_t count, bool collectAll = false)
        : blockDetector(std::move(detector)), count(count), collectAll(collectAll) {}

    bool IsComplete() const override { return count < 1; }
    // Returns how much of the break counts, and sets doober to the view that flies to the counter.
    int32_t Collect(const BreakContext &context, const Norvex::View *&doober);
    int32_t CollectModifier(NameId name, int32_t requested, const Norvex::View *&doober);
    // Raises the count by one if the goal asks for this kind of block. Returns whether it does.
    bool Add(NameId name, int32_t variantIndex);
    bool ContainsBreakContext(const BreakContext &context) const;

    static void Describe(TypeDescription<BlockGoal> type);

private:
    int32_t Take(int32_t amount);
};

class BlockGoalSet : public GoalSet<BlockGoal> {
public:
    Ref<DataAsset> bindingKey;
    Signal<BlockGoalSet, int32_t, int32_t> onCollect;

    void CollectBreak(const BreakContext &context, uint32_t delay, Queue &queue);
    void CollectCreate(BlockModel &block, uint32_t delay, Queue &queue);

    // These functions leave out goals that are complete.
    bool ContainsBreakContext(const BreakContext &context) const;
    void GatherDepths(std::vector<int32_t> &depths, const BlockDetector::SubstituteMap *substitutes = nullptr) const;
    // How many blocks of the kind are still wanted.
    int32_t GetGoalCount(NameId blockName, int32_t variantIndex) const;
    int32_t TotalGoalCount() const;
    // Whether any goal asks for the block, even one that is complete already.
    bool WouldCollectBlock(NameId blockName, int32_t variantIndex) const;
    // Whether a goal of this set has the same detector.
    bool Contains(const BlockGoal &goal) const override;
    // One icon for each goal.
    std::vector<Ref<Hostside::Sprite>> GetIcons() const;
    // Adds the other set's goals. Counts for the same detector are added up.
    void UnionWith(const BlockGoalSet &other);

    static void Describe(TypeDescription<BlockGoalSet> type);

private:
    void Collect(bool isCreation, const BreakContext &context, uint32_t delay, Queue &queue);
    void Announce(int32_t index, int32_t amount, const Norvex::View *doober, const BreakContext &context,
                  uint32_t delay, Queue &queue);

    bool allowDetectCreate = true;
};

class ScoreGoal : public Goal {
public:
    int32_t targetScore = 0;

    bool IsComplete() const override { return isComplete; }
    void OnScoreChanged(int32_t score);
    static void Describe(TypeDescription<ScoreGoal> type);

private:
    bool isComplete = false;
};

// Counts blocks for a quest outside the level. It has no target number, so it is never complete.
class QuestGoal : public Goal {
public:
    QuestGoal(std::string id, std::string objectType, std::string variantType)
        : id(std::move(id)), objectType(std::move(objectType)), variantType(std::move(variantType)) {}

    const std::string &Id() const { return id; }
    const std::string &ObjectType() const { return objectType; }
    const std::string &VariantType() const { return variantType; }

    bool IsComplete() const override { return false; }
    int32_t Collect(const BreakContext &context, const Norvex::View *&doober);

private:
    std::string id;
    std::string objectType;
    std::string variantType;
};

class QuestGoalSet : public GoalSet<QuestGoal> {
public:
    Signal<QuestGoalSet, int32_t, int32_t> onCollect;

    void Collect(const BreakContext &context, uint32_t delay, Queue &queue);
};

}
