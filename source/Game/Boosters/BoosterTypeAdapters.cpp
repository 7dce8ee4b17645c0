/*
 * Answers three questions about a booster that might be suggested: whether the level offers it,
 * whether the player has at least one, and whether it would be of use now. The shared base answers
 * the first two from the current level and the player's inventory. Each adapter supplies the list
 * of the level to search and its own answer to the third. The definitions at the end create these
 * adapters on request.
 */
#include "Game/Boosters/SuggestedBoosterManager.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"

#include "Foundation/Describe.h"

// The types of boosters that can be suggested.
namespace Tarrowby {

class BaseBoosterTypeAdapter : public IBoosterTypeAdapter {
public:
    bool DoesLevelHaveBooster(const std::string &name) const override {
        const LevelDefinition *level = Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition();
        // Without a level definition, no booster counts as offered.
        return level && std::ranges::count(OfferedBy(level->modelPrototype), name) > 0;
    }
    bool DoesUserHaveBooster(const std::string &name) const override {
        const IBooster *booster = Norvex::ServiceRef<User>()->GetComponent<Inventory>()->Boosters()[name];
        // A booster that the inventory doesn't know counts the same as one with a quantity of 0.
        return booster && booster->Quantity() > 0;
    }

protected:
    virtual const std::vector<std::string> &OfferedBy(const LevelModel &level) const = 0;
};

// Boosters that are aimed at the board. Only those that the board says would help are suggested.
class InGameBoosterTypeAdapter final : public BaseBoosterTypeAdapter {
public:
    static constexpr std::string_view TYPE = "igb";

    std::string_view BoosterType() const override { return TYPE; }
    bool ShouldUseBooster(const std::string &name,
                          const ISuggestedBoosterManager::Parameters &parameters) const override {
        const auto found = parameters.find(name);
        // A missing entry and a 0 both mean no: if parameters holds only A with 2, A may be
        // suggested and B may not.
        return found != parameters.end() && found->second != 0;
    }

protected:
    const std::vector<std::string> &OfferedBy(const LevelModel &level) const override { return level.boosters; }
};

// Boosters that the player takes into a level. The game may suggest any that the level offers.
class PreGameBoosterTypeAdapter final : public BaseBoosterTypeAdapter {
public:
    static constexpr std::string_view TYPE = "pgb";

    std::string_view BoosterType() const override { return TYPE; }
    bool ShouldUseBooster(const std::string &, const ISuggestedBoosterManager::Parameters &) const override {
        return true;
    }

protected:
    const std::vector<std::string> &OfferedBy(const LevelModel &level) const override { return level.pregameBoosters; }
};

// Each call makes a new adapter and hands its ownership to the caller.
template <typename Adapter>
class BoosterTypeAdapterDefinitionOf final : public BoosterTypeAdapterDefinition {
public:
    std::unique_ptr<IBoosterTypeAdapter> CreateAdapter() const override { return std::make_unique<Adapter>(); }
    static void Describe(TypeDescription<BoosterTypeAdapterDefinitionOf> type) {
        type.template Base<BoosterTypeAdapterDefinition>();
    }
};
DESCRIBED_TYPE(BoosterTypeAdapterDefinitionOf<InGameBoosterTypeAdapter>, "Tarrowby.InGameBoosterTypeAdapterDefinition")
DESCRIBED_TYPE(BoosterTypeAdapterDefinitionOf<PreGameBoosterTypeAdapter>,
               "Tarrowby.PreGameBoosterTypeAdapterDefinition")

}
