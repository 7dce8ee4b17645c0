/*
 * Provides analytics fields about pets, their powers, the airship, game speed and coin flips. The
 * constructor subscribes to the power events and to the end of level loading, and registers
 * lambdas that work out a field when it is asked for. Two fields, pet_usage and
 * pet_charge_purchased_qty, come from members that the event handlers fill during a level; the
 * others are read from the game at that moment. OnLevelLoadComplete has to run before the power
 * events of a level, because it empties those members and sets the base from which moves are
 * counted.
 */
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Flow/Speed/AnimationSpeedController.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Map/Worlds/AbstractWorld.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/OutOfMoves/CoinFlipService.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Player/Avatars/AvatarDefinition.h"
#include "Game/Player/Avatars/AvatarModules.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/User.h"
#include "Game/Powers/IPowerManagerService.h"

#include "BoardPowers/IPowerManager.h"
#include "BoardPowers/PowerEvents.h"
#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

using namespace Norvex;

// Pets and their powers, the airship, how fast the game runs, and the coins that were tossed for moves.
class FeaturesDataSource final : public AnalyticsDataSource {
public:
    explicit FeaturesDataSource(EventService &events) {
        using Self = FeaturesDataSource;
        events.AddEventHandler<BoardPowers::PowerReadyEvent>(this, &Self::OnPowerReady);
        events.AddEventHandler<BoardPowers::PowerFinishedEvent>(this, &Self::OnPowerFinished);
        events.AddEventHandler<BoardPowers::PurchaseRechargeSuccess>(this, &Self::OnRechargePurchased);
        events.AddEventHandler<MatchGame::LevelLoadComplete>(this, &Self::OnLevelLoadComplete);
        ProvidePets();
        ProvidePowers();
        Provide({"airship_id"}, [] { return ServiceRef<User>()->CurrentAirship(); });
        Provide({"time_scale"}, [] { return FrameTime::Scale(); });
        Provide({"game_speed"}, [] {
            const ServiceRef<AnimationSpeedController> speed;
            return speed ? speed->CurrentSpeed() : 0.0f;
        });
        Provide({"game_speed_override"}, [] {
            const ServiceRef<AnimationSpeedController> speed;
            return speed ? speed->ActualSpeed() : 0.0f;
        });
        // The event comes as a pointer, so the field isn't tied to one kind of event; it is null
        // unless a round has ended.
        Provide({"order"}, [](const RoundEndEvent *roundEnd) { return OrderInRainbowRun(roundEnd != nullptr); });
        Provide<RoundEndEvent>({"coin_flips"},
                               [](const RoundEndEvent &) { return ServiceRef<CoinFlipService>()->CoinFlipAttempts(); });
        Provide<RoundEndEvent>({"coin_moves"}, [](const RoundEndEvent &) {
            return ServiceRef<CoinFlipService>()->AwardedCoinFlipMoves();
        });
    }
    static void Describe(TypeDescription<FeaturesDataSource> type) {
        type.Base<AnalyticsDataSource>().Constructor<EventService &>();
    }

private:
    void ProvidePets() {
        Provide({"pet_type"}, [] {
            const auto *const selection = ServiceRef<IPetAvatarManager>()->GetModule<SelectionModule>();
            // Takes the first selected pet in list order. A locked pet is not considered even if
            // it is selected, and without a selection module the name stays empty.
            for (const AvatarDefinition *const pet : UnlockedPets()) {
                if (selection && selection->HasSelected(*pet))
                    return Value(pet->Name());
            }
            // Both returns are wrapped in Value because a lambda with no declared return type
            // needs them to agree.
            return Value("");
        });
        Provide({"pet_options"}, [] {
            std::vector<std::string> names;
            for (const AvatarDefinition *const pet : UnlockedPets())
                names.push_back(pet->Name());
            return names;
        });
        Provide({"suggested_pet"}, [] {
            const auto *const suggestions = ServiceRef<IPetAvatarManager>()->GetModule<PetLevelSuggestionModule>();
            return suggestions ? suggestions->MostRecentSuggested : "";
        });
    }
    void ProvidePowers() {
        Provide({"pet_power_used_qty"}, [] {
            const BoardPowers::IPowerManager *const powers = Powers();
            return powers ? powers->PowersUsed() : 0;
        });
        Provide({"pet_power_charged_qty"}, [] {
            const BoardPowers::IPowerManager *const powers = Powers();
            return powers ? powers->PowersReady() : 0;
        });
        // These two capture this, as they read the members that the handlers below keep up to
        // date.
        Provide({"pet_charge_purchased_qty"}, [this] { return petRechargeBuys; });
        Provide({"pet_usage"}, [this] { return petUsage; });
    }

    // In the designers' order.
    static std::vector<const AvatarDefinition *> UnlockedPets() {
        const ServiceRef<IPetAvatarManager> pets;
        const auto *const unlocks = pets->GetModule<UnlockModule>();
        std::vector<const AvatarDefinition *> unlocked;
        for (const Ref<AvatarDefinition> &pet : pets->AvatarDefinitions()) {
            // Without an unlock module no pet counts as unlocked, which leaves pet_type and
            // pet_options empty. The pointers put in the list don't own the definitions; those
            // belong to the manager's Refs.
            if (unlocks && unlocks->HasAvatar(pet.Get()))
                unlocked.push_back(pet.Get());
        }
        return unlocked;
    }
    static const BoardPowers::IPowerManager *Powers() {
        const ServiceRef<IPowerManagerService> powers;
        return powers ? powers->Manager() : nullptr;
    }

    // The level that the player has come to, or that has just ended. None in any other world.
    static std::optional<int32_t> OrderInRainbowRun(bool isRoundEnd) {
        const ServiceRef<IIslandManager> islands;
        const AbstractWorld *const island = islands ? islands->CurrentIsland() : nullptr;
        const auto *const run = ServiceRef<User>()->GetComponent<RainbowRun>();
        if (!island || island->Type() != WorldType::RAINBOW_RUN || !run)
            return std::nullopt;
        // With level 8 unlocked, this gives 7 at the end of a round and 8 with other events.
        return run->UnlockedLevel() - (isRoundEnd ? 1 : 0);
    }

    // --- On which moves powers were charged and used, and whether the charge was bought ---

    static int32_t MovesLeft() {
        const ServiceRef<MatchGame::ILevelManager> levels;
        const auto *const moves = levels ? levels->GetModule<GameMoves>() : nullptr;
        // Without a level manager or a GameMoves module, no moves are left.
        return moves ? moves->GetValue() : 0;
    }
    // From 1.
    int32_t CurrentMove() const { return initialMoves - MovesLeft(); }

    void OnLevelLoadComplete() {
        petRechargeBuys = 0;
        // Only the lists are emptied. Their keys stay, so pet_usage has the same three entries
        // even in a level where no power was charged.
        for (auto &[what, moves] : petUsage)
            moves.clear();
        // The extra 1 makes CurrentMove start from 1. With 20 moves at load this is 21; once 3 are
        // spent, 17 are left and the current move is 21 - 17 = 4.
        initialMoves = MovesLeft() + 1;
    }
    void OnPowerReady() {
        petUsage["charge"].push_back(CurrentMove());
        // Keeps "buy" as long as "charge". If a purchase has already added its 1, the lengths
        // match and nothing is added; otherwise the charge was earned by playing and gets a 0. A
        // charge earned on move 4 and one bought on move 9 give charge {4, 9} and buy {0, 1}.
        if (petUsage["buy"].size() < petUsage["charge"].size())
            petUsage["buy"].push_back(0);
    }
    void OnPowerFinished() { petUsage["used"].push_back(CurrentMove()); }
    // Counts on being called before the OnPowerReady of the same charge, so that the 1 lands at
    // that charge's index.
    void OnRechargePurchased() {
        petUsage["buy"].push_back(1);
        ++petRechargeBuys;
    }

    // "charge" and "used" hold move numbers. "buy" holds 1 or 0 for the charge at the same index.
    std::map<std::string, std::vector<int32_t>> petUsage{{"charge", {}}, {"used", {}}, {"buy", {}}};
    int32_t petRechargeBuys = 0;
    // One more than the moves left when the level was loaded; 0 before the first level.
    int32_t initialMoves = 0;
};
DESCRIBED_TYPE(FeaturesDataSource, "Tarrowby.FeaturesDataSource")

}
