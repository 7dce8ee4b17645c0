#include "GameServices/ClientFixture.h"

#include "Foundation/Files.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Economy/EconomyTesterSettings.h"

namespace LevelEditor {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using ReportType = EconomyTesterSettings::ReportType;

// Returns a folder with initial data for the backend: two modifications of the live configuration and an A/B test. All
// three change what is for sale.
std::filesystem::path SeedFolder() {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "economy-seed";
    // ToStrict lets the texts below use bare keys and single quotes, which strict JSON doesn't
    // allow.
    const auto write = [&](const char *kind, std::string_view json) {
        WriteFile(folder / "administration" / (std::string(kind) + ".json"), Json::ToStrict(json));
    };
    write("cohorts", R"({lapsed: {name: 'Lapsed', expressions: ['purchasedAt > 604800000', 'avgCentSpent >= 499']}})");
    // Some entries lead to log lines: the reward Odd has no column, store.c is empty, shop.d is of
    // no known kind and the third of the buyOneOffers has no SKU. The buyAllOffer lists no rewards
    // of its own.
    write("actions", R"({
        gold: {name: 'db_gold', type: 'configChange', template: {templateId: 'raw-config-change', templateInputs: {deltas: [
            ['store.com\\.pelloq\\.tarrowby\\.a', {sku: 'a', storekitSku: 'A', price: 4.99, rewards: [{key: 'Coins', quantity: 500}]}],
            ['store.b', {sku: 'b', storekitSku: 'B', price: 2, rewards: [{key: 'Odd', quantity: 1}]}],
            ['store.c', {}], ['shop.d', {}]]}}},
        drinks: {name: 'rira_drinks', type: 'configChange', template: {templateId: 'raw-config-change', templateInputs: {deltas: [
            ['__gs.quests.drinks', {data: {
                buyOneOffers: [{sku: 'x.1_99', rewards: [{key: 'Coins', quantity: 100}]},
                               {sku: 'x.2_99', rewards: [{key: 'Coins', quantity: 50}]}, {}],
                buyAllOffer: {sku: 'x.3_99'}}}]]}}},
        other: {name: 'Hard_pack', type: 'gift'}})");
    // The cohort gone doesn't exist, and both modifications share the action gold, so the
    // comparison reports its offers under each of them.
    write("modifications", R"({sale: {name: 'Sale', state: 'Setup', priority: 5, cohorts: ['lapsed', 'gone'],
                                      actions: ['gold', 'drinks', 'other']},
                               again: {name: 'Again', state: 'Setup', priority: 5, cohorts: [], actions: ['gold']}})");
    write("abtests", R"({test: {name: 'Test', state: 'Setup', priority: 7, groups: {
        Plain: {modulusResults: {ranges: [{start: 0, end: 49}]}, actions: ['drinks']}}}})");
    return folder;
}

class EconomyReports : public GSClientTest {
protected:
    // SeedFolder runs before the base class is constructed, so the files exist by the time the
    // base gets the folder.
    EconomyReports() : GSClientTest(SeedFolder()) {
        main->tavroEnvironments.push_back({.baseTavroResourceURL = "{server}/console"});
        config->configDB = {main.get()};
        PexlarConfig::SetInstance(config.get());
        settings->resourceUrlsStaging = "sale\ntest\nnone";
        // Keys are compared without regard to case and outer spaces, so the third one repeats the
        // first and is skipped.
        for (const char *group : {"mod", "Plain", " MOD "}) {
            auto &info = settings->validTestGroups.emplace_back();
            info.itemId = group;
            info.gSheetInfo.sheetId = "plans";
            info.gSheetInfo.tabName = "Offers";
        }
    }

    // Drops the lines of an earlier report, starts a new one and steps until its text has arrived.
    // After 100 frames of 100 ms, 10 seconds in all, it gives up and returns an empty text.
    std::string Report(ReportType type) {
        settings->reportType = type;
        lines.clear();
        std::string report;
        settings->GenerateReport([&](std::string_view text) { report = text; },
                                 [&](std::string_view line, const auto &) { lines.emplace_back(line); });
        for (int frames = 0; report.empty() && frames < 100; ++frames)
            Step(1, TimeSpan::FromMilliseconds(100));
        return report;
    }

    // Declared before config, which holds a bare pointer to it, and so destroyed after it.
    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    const Owned<EconomyTesterSettings> settings = CreateAsset<EconomyTesterSettings>();
    std::vector<std::string> lines;
};

TEST_F(EconomyReports, ATreeShowsWhoGetsWhat) {
    const std::string report = Report(ReportType::TavroDataFormatA);
    EXPECT_EQ(Device::Clipboard(), report);
    EXPECT_THAT(report, HasSubstr("\nSale\t\t5\t"));
    EXPECT_THAT(report, HasSubstr("\n\tCohort\tLapsed\t"));
    EXPECT_THAT(report, HasSubstr("[purchasedAt > 604800000, avgCentSpent >= 499]"));
    EXPECT_THAT(report, HasSubstr("\n\tGroup/Variant\tPlain ("));
    EXPECT_THAT(report, HasSubstr("\n\t\t\t\t\t\t\tA\ta\t4.99\t500\t"));
    // The price is read from the end of the SKU, 3_99 becoming 3.99, and the 150 coins are the 100
    // and 50 of the single offers added up.
    EXPECT_THAT(report, HasSubstr("\tx.3_99\tBuyAllOffer\t3.99\t150\t"));
    for (const char *line :
         {"Duplicate test group key 'mod' found; skipping duplicate",
          "Resource container with ID 'none' not found in the cache.",
          "Cohort with ID 'gone' not found in the cache. Try increasing cohortSizeLimit.",
          "Reward column 'Odd' not found in rewardColumnData.", "Unknown store reward type: c",
          "Unknown action reward type: shop.d", "Invalid BuyOneOffer configuration for quest: drinks; sku: "})
        EXPECT_THAT(lines, Contains(line));
}

TEST_F(EconomyReports, AFlatTableHasALineForEachOffer) {
    settings->filterOutRepeatData = true;
    const std::string report = Report(ReportType::TavroDataFormatB);
    // The limit of 604800000 ms is shown in days: divided by 86400000 it is 7.
    EXPECT_THAT(report, HasSubstr("\t> 7\t>= 499\t> 7d, >= 499\tmod \tdb_gold\t"));
    EXPECT_THAT(report, HasSubstr("\tDesperate Buy\tA\ta\t4.99\t500\t"));
    EXPECT_THAT(report, HasSubstr("\tNon-Payer\tNon-Payer\tNon-Payerd, Non-Payer\tPlain ("));
    EXPECT_THAT(report, HasSubstr("\t???\n"));
    EXPECT_THAT(report, Not(HasSubstr("\tB\tb\t")));
}

TEST_F(EconomyReports, TheComparisonNamesEachCellThatDiffers) {
    ContentLoader::SetFolder(folder / "content");
    settings->validTestGroups.resize(1);
    settings->resourceUrlsStaging = "sale\nagain";
    EXPECT_THAT(Report(ReportType::CompareTavroToPmData), HasSubstr("\n\t\t\tNo PM Economy data found for sheet tab"));
    // Written after the first report, which had to miss it. The sheet differs in the coins of A,
    // 400 against 500, leaves those of x.3_99 empty and has no row for B.
    WriteFile(folder / "content/pexlar/sheets/plans/Offers.csv", "Note,action_name,SKU,IAP Cost,Coins\n"
                                                                 ",db_gold,A,$4.99,400\n"
                                                                 ",rira_drinks,x.1_99,$1.99,100\n"
                                                                 ",rira_drinks,x.3_99,$3.99,\n");
    const std::string report = Report(ReportType::CompareTavroToPmData);
    EXPECT_THAT(report, AllOf(HasSubstr("Sale\tN/A\tdb_gold\t"), HasSubstr("Again\tN/A\tdb_gold\t")));
    EXPECT_THAT(report, HasSubstr("\tA\tCoins\t500\t400\n"));
    EXPECT_THAT(report, HasSubstr("Sale\tN/A\trira_drinks\t\tx.1_99\tNo Diffs Found\n"));
    EXPECT_THAT(report, HasSubstr("\tx.3_99\tCoins\t150\t\n"));
    EXPECT_THAT(report, HasSubstr("No matching PM entry found for Tavro data: db_gold$*$*B$*$*(1)\n"));
    // The sheet writes $4.99 and the data 4.99; the dollar sign must not count as a difference.
    EXPECT_THAT(report, Not(HasSubstr("IAP Cost")));
}

TEST_F(EconomyReports, WhereTheServiceFailsItIsSaid) {
    backend.AddFault("GET /administration/staging/actions", StandIns::Fault::Status(500));
    // Report returns an empty text when none arrives, so the reason has to be found in the logged
    // lines.
    EXPECT_THAT(Report(ReportType::TavroDataFormatA), IsEmpty());
    EXPECT_THAT(lines, Contains(HasSubstr("There is no report, since the service doesn't answer")));
}

}
}
