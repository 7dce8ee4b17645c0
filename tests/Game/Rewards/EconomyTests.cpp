/*
 * Checks the game's content against the reward service. One test gathers reward keys from the
 * content files, the inventory and the service itself, and asks a strategy, a translated name and
 * an icon of each. The other opens the listed chests many times and compares their average worth
 * in coins with a price list.
 */
#include "Engine/Rewards/IRewardService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Json.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"
#include "Game/Rewards/Tables/PayoutTables.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/ContentLoader.h"

#include <fstream>

namespace Tarrowby {
namespace {

using namespace Norvex;

struct EconomyTest : GameTest {
    // Reward keys, each with a place where it occurs.
    using Keys = std::map<std::string, std::string>;

    // Adds the keys of all rewards and payout tables in `value`. Rewards have two forms: the designers' and the
    // backend's.
    static void FindRewardKeys(const Value &value, const std::string &file, Keys &keys) {
        if (value.IsList()) {
            for (const Value &item : value.AsList())
                FindRewardKeys(item, file, keys);
        }
        if (!value.IsDictionary())
            return;
        const Dictionary record = value.AsDictionary();
        // The first two pairs are the two forms of a reward, the third is a payout table. A record
        // counts if it has both names and the first holds text: {"key": "Coins", "quantity": 5}
        // adds Coins, {"key": "Coins"} alone adds nothing. A key that occurs again keeps its first
        // place.
        for (const auto &[key, amount] : {std::pair{"key", "quantity"}, {"type", "amount"}, {"Key", "payouts"}}) {
            if (record.Has(key) && record[key].IsText() && record.Has(amount))
                keys.emplace(record[key].AsText(), file);
        }
        // Goes on into records that matched as well, since the payouts of a table are rewards too.
        for (const auto &[name, entry] : record)
            FindRewardKeys(entry, file, keys);
    }

    Keys AllRewardKeys() {
        Keys keys;
        for (const auto &file : std::filesystem::recursive_directory_iterator("content")) {
            std::ostringstream text;
            // Skips the testers' demo, which shows drawings, not rewards.
            if (file.path().parent_path().filename() == "tester-scenes")
                continue;
            // Inserting an empty or unreadable file sets the stream's fail bit, so such a file is
            // skipped and does not reach the parser.
            if (file.path().extension() == ".json" && text << std::ifstream(file.path()).rdbuf())
                FindRewardKeys(Json::Parse(text.str()), file.path(), keys);
        }
        for (const auto &[name, quantity] : Player().GetComponent<Inventory>()->DebugSnapshot())
            keys.emplace(name, "the inventory");
        for (const IRewardStrategy *strategy : rewards->GetRewards())
            keys.emplace(strategy->Key(), "the reward service");
        return keys;
    }

    double WorthOf(const RewardModel &payout) const {
        if (payout.Key == Store::Currencies::COINS)
            return payout.Quantity;
        const IRewardStrategy *strategy = rewards->GetReward(payout.Key);
        // A quantity of 15 is worth 50 coins, as much as one booster, so 30 gives 100.
        if (dynamic_cast<const TimedReward *>(strategy))
            return payout.Quantity * 50.0 / 15;
        // The expectation does not stop the test: a wrong key fails here and is still counted at
        // 50 apiece.
        EXPECT_TRUE(dynamic_cast<const BoosterReward *>(strategy)) << payout.Key << " belongs in no chest";
        return payout.Quantity * 50.0;
    }

    const ServiceRef<IRewardService> rewards{};
};

TEST_F(EconomyTest, EveryRewardKeyHasAStrategyWithANameAndAnIcon) {
    for (const auto &[key, place] : AllRewardKeys()) {
        SCOPED_TRACE(key + " in " + place);
        const IRewardStrategy &strategy = *rewards->GetReward(key);
        EXPECT_EQ(strategy.Key(), key);
        const std::string name = Services::Translation()->Translate(strategy.DisplayNameKey());
        // A text that still contains its key counts as untranslated.
        EXPECT_TRUE(!name.empty() && name.find(strategy.DisplayNameKey()) == name.npos) << name;
        EXPECT_TRUE(ContentLoader::Current().Load<Sprite>(strategy.GetAsset(RewardAssetKeys::ICON)));
    }
}

TEST_F(EconomyTest, ChestsAreWorthWhatThePriceListSays) {
    constexpr int32_t seeds = 1000;
    const std::pair<const char *, double> chests[] = {
        {"SmallChest", 50}, {"MediumChest", 100}, {"LargeChest", 250}, {"GrandChest", 600}};
    for (const auto &[key, listed] : chests) {
        ListPayoutTable &chest = *rewards->GetReward<ListPayoutTable>(key);
        double worth = 0;
        // Fixed seeds keep the average the same from run to run. It may miss the listed price by
        // 5%, so a GrandChest must come out between 570 and 630.
        for (int32_t seed = 0; seed < seeds; ++seed) {
            for (const RewardModel &payout : NestedPayoutUtil::Generate(chest, 1, {.seed = seed}).Payouts)
                worth += WorthOf(payout);
        }
        EXPECT_NEAR(worth / seeds, listed, listed * 0.05) << key;
    }
}

}
}
