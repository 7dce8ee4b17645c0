/*
 * Gathers figures about pet powers for analytics. Events from the powers fill lists of move
 * numbers and count bought charges, and the end of level loading starts them afresh. The numbers
 * of used and charged powers are not kept here but read from the power manager when they are asked
 * for.
 */
#include "Game/Levels/GameMoves.h"
#include "Game/Powers/IPowerManagerService.h"

#include "BoardPowers/IPowerManager.h"
#include "BoardPowers/PowerEvents.h"
#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

using namespace Norvex;

// How the powers of pets were charged and used in a round.
class FeaturesDataSource final : public AnalyticsDataSource {
public:
    explicit FeaturesDataSource(EventService &events) {
        using Self = FeaturesDataSource;
        events.AddEventHandler<BoardPowers::PowerReadyEvent>(this, &Self::OnPowerReady);
        events.AddEventHandler<BoardPowers::PowerFinishedEvent>(this, &Self::OnPowerFinished);
        events.AddEventHandler<BoardPowers::PurchaseRechargeSuccess>(this, &Self::OnRechargePurchased);
        events.AddEventHandler<MatchGame::LevelLoadComplete>(this, &Self::OnLevelLoadComplete);
        Provide({"pet_power_used_qty"}, [] {
            // The manager is looked up at each request, because it may be missing or replaced.
            // Without one, the value is 0.
            const BoardPowers::IPowerManager *const powers = Powers();
            return powers ? powers->PowersUsed() : 0;
        });
        Provide({"pet_power_charged_qty"}, [] {
            const BoardPowers::IPowerManager *const powers = Powers();
            return powers ? powers->PowersReady() : 0;
        });
        Provide({"pet_charge_purchased_qty"}, [this] { return petRechargeBuys; });
        Provide({"pet_usage"}, [this] { return petUsage; });
    }
    static void Describe(TypeDescription<FeaturesDataSource> type) {
        type.Base<AnalyticsDataSource>().Constructor<EventService &>();
    }

private:
    static const BoardPowers::IPowerManager *Powers() {
        const ServiceRef<IPowerManagerService> powers;
        return powers ? powers->Manager() : nullptr;
    }

    // --- On which moves powers were charged and used, and whether the charge was bought ---

    static int32_t MovesLeft() {
        // Gives 0 if there is no level manager or it has no GameMoves module.
        const ServiceRef<MatchGame::ILevelManager> levels;
        const auto *const moves = levels ? levels->GetModule<GameMoves>() : nullptr;
        return moves ? moves->GetValue() : 0;
    }
    // Starts at 1: initialMoves is one more than the level's moves.
    int32_t CurrentMove() const { return initialMoves - MovesLeft(); }

    void OnLevelLoadComplete() {
        petRechargeBuys = 0;
        // The lists are emptied but their keys stay, so a round without powers still reports all
        // three lists.
        for (auto &[what, moves] : petUsage)
            moves.clear();
        // With 20 moves at the start this is 21, so CurrentMove gives 21 - 20 = 1 before the first
        // move is spent, and 21 - 17 = 4 after three.
        initialMoves = MovesLeft() + 1;
    }
    void OnPowerReady() {
        petUsage["charge"].push_back(CurrentMove());
        // Entry i of "buy" tells whether charge i was bought. A purchase adds its 1 before the
        // power reports ready, so the sizes are then equal and no 0 is added. For an unbought
        // charge, "buy" is one shorter and gets a 0. The pairing depends on that order of events.
        if (petUsage["buy"].size() < petUsage["charge"].size())
            petUsage["buy"].push_back(0);
    }
    // This list isn't paired with "charge": a power that was charged but not used leaves it
    // shorter.
    void OnPowerFinished() { petUsage["used"].push_back(CurrentMove()); }
    void OnRechargePurchased() {
        petUsage["buy"].push_back(1);
        ++petRechargeBuys;
    }

    std::map<std::string, std::vector<int32_t>> petUsage{{"charge", {}}, {"used", {}}, {"buy", {}}};
    int32_t petRechargeBuys = 0;
    int32_t initialMoves = 0;
};
DESCRIBED_TYPE(FeaturesDataSource, "Tarrowby.FeaturesDataSource")

}
