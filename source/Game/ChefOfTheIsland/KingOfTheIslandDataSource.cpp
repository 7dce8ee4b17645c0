/*
 * Registers three values for analytics with the base class, each worked out from an item click:
 * the stars an island offers, the stars the player has earned there, and whether he holds its top
 * place. Each of them first asks TargetIsland, which names an island only for clicks on
 * "king_of_the_island", so any other click gives null for all three. Nothing is kept between
 * clicks.
 */
#include "Game/ChefOfTheIsland/IKingOfTheIslandManager.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Analytics/ClickEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Tells analytics how well the player has done on an island, when he opens the list of its best players.
class KingOfTheIslandDataSource final : public AnalyticsDataSource {
public:
    KingOfTheIslandDataSource() {
        Provide({"stars_possible"}, [](const AppItemClickedEvent &event) -> std::optional<int32_t> {
            const std::optional<int32_t> island = TargetIsland(event);
            if (!island)
                return std::nullopt;
            const auto [first, last] = LevelUtil::GetEpisodeLevelRange(*island);
            // The range includes both ends, hence the + 1: levels 21 to 40 make 20 levels, and so
            // 20 times MAX_STARS_PER_LEVEL.
            return LevelUtil::MAX_STARS_PER_LEVEL * (last - first + 1);
        });
        Provide({"stars_earned"}, [](const AppItemClickedEvent &event) -> std::optional<int32_t> {
            const std::optional<int32_t> island = TargetIsland(event);
            if (!island)
                return std::nullopt;
            const auto [first, last] = LevelUtil::GetEpisodeLevelRange(*island);
            const ServiceRef<User> player;
            const Levels &results = *player->GetComponent<Levels>();
            // With levels 21 to 40 and level 25 unlocked, five records are added up. If the
            // unlocked level lies before the island's first, the loop doesn't run and the answer
            // is 0, not null.
            int32_t stars = 0;
            // Stops at the unlocked level, as reading a later one would create its record.
            for (int32_t level = first; level <= std::min(last, player->UnlockedLevel()); ++level)
                stars += results[level].Stars();
            return stars;
        });
        Provide({"chef_of_the_island"}, [](const AppItemClickedEvent &event) -> std::optional<bool> {
            const std::optional<int32_t> island = TargetIsland(event);
            if (!island)
                return std::nullopt;
            const ServiceRef<IKingOfTheIslandManager> kings;
            // Compares the objects themselves, not ids or names.
            return kings->GetKingOfTheIsland(*island).user.get() == kings->LocalPlayer();
        });
    }
    static void Describe(TypeDescription<KingOfTheIslandDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // The island whose best players the click has opened; null for other clicks.
    static std::optional<int32_t> TargetIsland(const AppItemClickedEvent &event) {
        if (event.itemID != "king_of_the_island")
            return std::nullopt;
        const auto &island = ServiceRef<IKingOfTheIslandManager>()->TargetIslandHeader();
        return island ? std::optional(island->islandID) : std::nullopt;
    }
};
DESCRIBED_TYPE(KingOfTheIslandDataSource, "Tarrowby.KingOfTheIslandDataSource")

}
