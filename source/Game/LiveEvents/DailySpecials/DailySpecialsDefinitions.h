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

// What the tasks of the older daily specials can be. Each kind is an asset; the name of its class stands in the task.
namespace Tarrowby {

class DailySpecialsSubQuestModel;

// The difficulties are sub-quests, by these ids.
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
    // Takes up what the player can be asked now.
    void Refresh();
    // The kind has something to ask for at this difficulty.
    bool IsAvailable(std::string_view difficulty) const;
    // By the live configuration, until the next start.
    void SetAvailable(bool value) { available = value; }

    // A task is drawn and kept with the quest.
    void GenerateDailySpecialsData(std::string_view difficulty, DailySpecialsSubQuestModel &subQuest);
    // For another difficulty these two throw.
    virtual int32_t GetRandomValue(std::string_view difficulty);
    virtual Dictionary GetRandomReward(std::string_view difficulty);
    // What the quest's definition needs to count, or none.
    virtual Dictionary GetRandomParams(std::string_view difficulty) { return nullptr; }

    DailySpecialsGroup Group() const { return group; }
    const WeakReference &BadgeSprite() const { return badgeSprite; }
    std::string GetTitle(int32_t targetValue) const;
    std::string GetDescription(int32_t targetValue, const Value &param) const override;
    // Nothing happens where it has none.
    virtual void LoadBadge(const Delegate<void(Hostside::Sprite *)> &callback, const Dictionary &userParams);

    static void Describe(TypeDescription<BaseDailySpecialsDefinition> type);

protected:
    // Whether the player can be asked for so much.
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

    // Those that can be asked now.
    std::map<std::string, std::vector<int32_t>, std::less<>> values;
    bool available = true;
};

// So many pieces of one kind and look, by their names on the board.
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

// Of one colour, which is drawn with the task. The badge is such a piece.
class CollectRandomBlock final : public CollectBlockDefinition {
public:
    CollectRandomBlock() : CollectBlockDefinition("Block") {}

    Dictionary GetRandomParams(std::string_view difficulty) override;
    // The name of the colour, up to its "Variant", is also its key among the texts.
    std::string GetDescription(int32_t targetValue, const Value &param) const override;
    void LoadBadge(const Delegate<void(Hostside::Sprite *)> &callback, const Dictionary &userParams) override;

    static void Describe(TypeDescription<CollectRandomBlock> type);

private:
    std::string DrawVariant() const;

    std::vector<std::string> variants = {"RedVariant",    "GreenVariant",  "BlueVariant",
                                         "PurpleVariant", "OrangeVariant", "YellowVariant"};
};

// The only goal is the last level of the island that the player is on.
class CompleteIslandDefinition final : public BaseDailySpecialsDefinition {
public:
    static void Describe(TypeDescription<CompleteIslandDefinition> type);

private:
    bool OnCompare(int32_t value) const override;
};

}
