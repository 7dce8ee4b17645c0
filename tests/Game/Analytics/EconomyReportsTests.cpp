#include "Game/Events/MeasurementEvents.h"
#include "Game/Events/TaskEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Store/PurchaseBoosterPopup.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Analytics/DataSourceAggregator.h"
#include "Engine/Rewards/IRewardService.h"
#include "Foundation/Conversion.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

class EconomyReportsTest : public OffersTest {
protected:
    // Notes what analytics read of each event of this class.
    template <typename Event>
    void Follow(const std::string &id, const std::vector<std::string> &fields) {
        Services::Event()->AddEventHandler<Event>([this, id, fields](Event &event) {
            std::string line = id;
            for (const std::string &field : fields)
                line += " " + ConvertToText(ServiceRef<IDataSourceAggregator>()->GetData(field, &event));
            told.push_back(line);
        });
    }

    std::vector<std::string> told;
};

TEST_F(EconomyReportsTest, BoostersBoughtInALevelAreOnePurchaseAndOneBalance) {
    Play();
    Stock("Coins").SetQuantity(300);
    Stock("SpoonBooster").SetQuantity(0);
    Follow<TBGameItemBuyEvent>("GAME_ITEMBUY", {"item_id", "amount", "currency_cd", "item_qty", "item_bal", "source"});
    Follow<GameBalanceEvent>("GAME_BALANCE", {"hc_bal"});
    Follow<TBRewardReceivedEvent>("GAME_BONUS", {"item_id"});

    const auto visit = std::make_shared<StoreContext>();
    visit->SetEntryPoint("SpoonBooster");
    const auto config = std::make_shared<PurchaseBoosterPopupConfig>();
    config->SetContext(visit);
    Open(config);
    Click("Buy");
    EXPECT_THAT(told, ElementsAre("GAME_ITEMBUY single_block_breaker 150 lollipops 3 3 ingame", "GAME_BALANCE 150"));
}

TEST_F(EconomyReportsTest, FreeTimeIsATaskAndABonusInSeconds) {
    Follow<TimeboxStartEvent>("TASK_START", {"event_id", "task_req_qty"});
    Follow<TBRewardReceivedEvent>("GAME_BONUS", {"item_id", "duration", "item_qty"});
    ServiceRef<IRewardService>()->Apply("UnlimitedLives", 30, nullptr);
    EXPECT_THAT(told, testing::UnorderedElementsAre("TASK_START timed_unlimited_live 1800",
                                                    "GAME_BONUS timed_unlimited_live 1800 1"));
}

TEST_F(EconomyReportsTest, ABeginningThatEndsAPairIsUsedUpByIt) {
    Follow<TimeSpanEvent>("APP_TIMESPAN", {"item_id"});
    const auto mark = [](const std::string &name, bool isEnd) {
        LoadingEvent event;
        event.LoadingEventName = name;
        event.IsEnd = isEnd;
        Services::Event()->Dispatch(event);
    };
    mark("PreLevelPopup_RoundStart", false);
    mark("GameScene", true);
    mark("PreLevelPopup_RoundStart", true);
    mark("Pets", false);
    mark("Pets", true);
    EXPECT_THAT(told, ElementsAre("APP_TIMESPAN PreLevelPopup_RoundStart_GameScene", "APP_TIMESPAN Pets"));
}

}
}
