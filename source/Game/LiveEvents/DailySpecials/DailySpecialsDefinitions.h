#pragma once

#include "Game/LiveEvents/DailySpecials/IDailySpecialsManager.h"

#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

#include <map>

namespace Hostside {
class Sprite;
}
namespace Norvex {
class WeightedPayoutTable;
}

// The kinds of tasks of the older daily specials. Each kind is an asset, whose class name is stored in the task.
namespace Tarrowby {

class DailySpecialsSubQuestModel;

// The ids of the sub-quests, one for each difficulty.
struct DailySpecialsType {
    static constexpr std::string_view Easy = "ds_easy";
    static constexpr std::string_view Medium = "ds_medium";
    static constexpr std::string_view Hard = "ds_hard";
};

// What a task counts.
enum class DailySpecialsGroup : int32_t {
    beatLevels,
    reachLevel,
    collectStars,
    collectBlocks,
    collectCombos,
    craftRecipe,
    chefRank
};

class BaseDailySpecialsDefinition : public DataAsset, public IDailySpecialsDefinition {
public:
    // Updates the goals that the player can be given now.
    void Refresh();
    // Whether this kind has a goal for this difficulty.
    bool IsAvailable(std::string_view difficulty) const;
    // Lets the live configuration switch this kind of task off until the game is started again.
    void SetAvailable(bool value) { available = value; }

    // Chooses a task of this kind at random, and stores it in the quest.
    void GenerateDailySpecialsData(std::string_view difficulty, DailySpecialsSubQuestModel &subQuest);
    // Both throw for an unknown difficulty.
    virtual int32_t GetRandomValue(std::string_view difficulty);
    virtual Dictionary GetRandomReward(std::string_view difficulty);
    // The parameters that tell the quest what to count, or null.
    virtual Dictionary GetRandomParams(std::string_view difficulty) { return nullptr; }

    DailySpecialsGroup Group() const { return group; }
    const WeakReference &BadgeSprite() const { return badgeSprite; }
    std::string GetTitle(int32_t targetValue) const;
    std::string GetDescription(int32_t targetValue, const Value &param) const override;
    // Does nothing if the kind has no badge.
    virtual void LoadBadge(const Delegate<void(Hostside::Sprite *)> &callback, const Dictionary &userParams);

    static void Describe(TypeDescription<BaseDailySpecialsDefinition> type);

protected:
    // Whether the player can now be given a task with this value as its goal.
    virtual bool OnCompare(int32_t value) const { return true; }

    std::string descriptionKey;
    Norvex::Randomizer random{Norvex::Randomizer::RandomSeed()};

private:
    std::vector<int32_t> easyValues, mediumValues, hardValues;
    Ref<Norvex::WeightedPayoutTable> easyReward, mediumReward, hardReward;
    DailySpecialsGroup group = DailySpecialsGroup::beatLevels;
    bool isActive = true;
    WeakReference badgeSprite;
    std::string titleKey;

    // The goals that the player can be given now, by difficulty.
    std::map<std::string, std::vector<int32_t>, std::less<>> values;
    bool available = true;
};

// A task to collect pieces of one type and variant, by their names on the board.
class CollectBlockDefinition : public BaseDailySpecialsDefinition {
public:
    Dictionary GetRandomParams(std::string_view difficulty) override;

    static void Describe(TypeDescription<CollectBlockDefinition> type);

protected:
    explicit CollectBlockDefinition(std::string objectType, std::string variant = "AnyVariant")
        : objectType(std::move(objectType)), variant(std::move(variant)) {}

    std::string objectType;

private:
    std::string variant;
};

// A task to collect pieces of one colour, which is chosen at random. The badge shows such a piece.
class CollectRandomBlock final : public CollectBlockDefinition {
public:
    CollectRandomBlock() : CollectBlockDefinition("Block") {}

    Dictionary GetRandomParams(std::string_view difficulty) override;
    // Includes the colour's name. Its text key comes from the variant: "red" for "RedVariant".
    std::string GetDescription(int32_t targetValue, const Value &param) const override;
    void LoadBadge(const Delegate<void(Hostside::Sprite *)> &callback, const Dictionary &userParams) override;

    static void Describe(TypeDescription<CollectRandomBlock> type);

private:
    std::string DrawVariant() const;

    std::vector<std::string> variants = {"RedVariant",    "GreenVariant",  "BlueVariant",
                                         "PurpleVariant", "OrangeVariant", "YellowVariant"};
};

// A task to complete an island. Its only goal is the last level of the island that the player is on.
class CompleteIslandDefinition final : public BaseDailySpecialsDefinition {
public:
    static void Describe(TypeDescription<CompleteIslandDefinition> type);

private:
    bool OnCompare(int32_t value) const override;
};

}
