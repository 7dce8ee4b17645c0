/*
 * Gathers what the game's campaigns and calendar events sell for money, and checks that whenever
 * two sales run at once, the one with the higher price also brings more. The fixture first indexes
 * the store's items and layouts, since the search for sales looks up prices and rewards there. It
 * then walks the JSON of each campaign and calendar entry recursively, and collects a flat list of
 * sales. The test steps through time by the hour and compares the sales that run at each moment in
 * pairs.
 */
#include "StandIns/Backend/BackendFixture.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"

namespace StandIns {
namespace {

struct Sale {
    // The campaign file's stem or the calendar entry's name, so a fault can be traced to its
    // source.
    std::string name;
    double price = 0;
    double worth = 0;
    // Null if a campaign brings the sale, which can be at any time.
    const Calendar::Entry *event = nullptr;
    // How long the sale can still go on after the event.
    TimeSpan after;
};

struct SalesTest : BackendTest {
    SalesTest() {
        for (const auto &file : std::filesystem::recursive_directory_iterator("content")) {
            if (file.path().extension() != ".json")
                continue;
            const std::string folder = file.path().parent_path().filename();
            if (folder == "storeitem")
                AddItem(Json::Parse(ReadFile(file)).AsDictionary()["data"].AsDictionary());
            else if (file.path().filename() == "storeLayout.json")
                AddLayouts(Json::Parse(ReadFile(file)).AsDictionary());
        }
        for (const auto &file : std::filesystem::directory_iterator("content/backend/campaigns")) {
            if (file.path().extension() == ".json")
                FindSales(Json::Parse(ReadFile(file)), {.name = file.path().stem()});
        }
        // The seed has to be read before the loop below, which takes its entries from the
        // backend's calendar. The sales keep pointers to these entries.
        backend.ReadSeed("content/backend");
        for (const Calendar::Kind kind : {Calendar::Kind::UserEvent, Calendar::Kind::Quest}) {
            for (const Calendar::Entry *entry : backend.Steer<Calendar>()->Entries(kind))
                FindSales(entry->Definition(), {.name = entry->name, .event = entry});
        }
    }

    // Items are keyed by their sku. One without a sku is skipped, and a later one with the same
    // sku replaces the earlier.
    void AddItem(const Dictionary &item) {
        if (item.Has("sku"))
            items[Convert<std::string>(item["sku"])] = item;
    }
    void AddLayouts(const Dictionary &layouts) {
        for (const auto &[id, layout] : layouts) {
            if (const Value *item = layout.AsDictionary().Find("itemID"))
                itemsOfLayouts[std::string(id)] = Convert<std::string>(*item);
        }
    }

    // Returns the worth of a reward in coins, as the economy's README has it.
    static double WorthOf(std::string_view key, double quantity) {
        const std::pair<std::string_view, double> worths[] = {{"Coins", 1},         {"SmallChest", 50},
                                                              {"MediumChest", 100}, {"LargeChest", 250},
                                                              {"GrandChest", 600},  {"AvatarWearableCollection", 400}};
        for (const auto &[known, worth] : worths) {
            if (key == known)
                return quantity * worth;
        }
        // Keys outside the table count 50 coins each. For "Unlimited" ones, a quantity of 15
        // counts as much as one of those, so 30 gives 100 coins.
        return quantity * (key.starts_with("Unlimited") ? 50.0 / 15 : 50);
    }
    // Rewards come either as a dictionary from key to quantity or as a list of records with both.
    // For example, 500 "Coins" and 2 "SmallChest" add up to 500 + 2 * 50 = 600.
    static double WorthOf(const Value &rewards) {
        double worth = 0;
        if (rewards.IsDictionary()) {
            for (const auto &[key, quantity] : rewards.AsDictionary())
                worth += WorthOf(key, Convert<double>(quantity));
            return worth;
        }
        for (const Value &reward : rewards.AsList())
            worth += WorthOf(reward.AsDictionary()["key"].AsText(), Convert<double>(reward.AsDictionary()["quantity"]));
        return worth;
    }

    // Adds all sales in the value: records with rewards and the id of an item that is sold for money, and records that
    // name a row of the store.
    void FindSales(const Value &value, Sale sale) {
        if (value.IsList()) {
            for (const Value &part : value.AsList())
                FindSales(part, sale);
        }
        if (!value.IsDictionary())
            return;
        const Dictionary record = value.AsDictionary();
        const auto textAt = [&](const char *key) { return record.Has(key) ? Convert<std::string>(record[key]) : ""; };
        // "bundle" wins if a record has both keys. The result is null if it has neither, and then
        // the record's own sku makes no sale.
        const Value *rewards = record.Find(record.Has("bundle") ? "bundle" : "rewards");
        if (const auto item = items.find(textAt(record.Has("sku") ? "sku" : "storeItemId"));
            item != items.end() && rewards)
            Add(sale, item->second, *rewards);
        // Leaves out sales of only a costume, which are not compared with others.
        if (const auto item = items.find(itemsOfLayouts[textAt("productLayoutId")]);
            item != items.end() && item->second["rewards"].AsList().Count() > 1)
            Add(sale, item->second, item->second["rewards"]);
        // The sale is passed by value, so this time reaches only what is nested in this record,
        // not its siblings. An "amount" of 90 keeps those sales open for 90 minutes after the
        // event.
        if (textAt("type") == "Sale")
            sale.after = TimeSpan::FromMinutes(Convert<double>(record["amount"]));
        for (const auto &[key, part] : record)
            FindSales(part, sale);
    }
    // The rewards are passed separately from the item because a record can state its own, while
    // the price is always the item's.
    void Add(Sale sale, const Dictionary &item, const Value &rewards) {
        sale.price = Convert<double>(item["price"]);
        sale.worth = WorthOf(rewards);
        sales.push_back(std::move(sale));
    }

    std::map<std::string, Dictionary> items;
    std::map<std::string, std::string> itemsOfLayouts;
    // An item appears once for each place that sells it, possibly with different rewards.
    std::vector<Sale> sales;
};

TEST_F(SalesTest, OfTwoThatRunTogetherTheDearerIsWorthMore) {
    const DateTime start = backend.Steer()->FirstStart().AddSeconds(1);
    std::set<std::string> faults;
    for (int hour = 0; hour < 112 * 24; ++hour) {
        const DateTime time = start.AddHours(hour);
        std::vector<const Sale *> running;
        for (const Sale &sale : sales) {
            // Looks back by the time that the sale can outlast its event. With two hours, an event
            // that ended at 11:00 still counts at 12:00.
            if (!sale.event || !sale.event->Between(time - sale.after, time).empty())
                running.push_back(&sale);
        }
        for (const Sale *dear : running) {
            for (const Sale *cheap : running) {
                // Each pair comes up in both orders, so one direction is enough. Equal prices are
                // not compared, which also rules out a sale against itself, but equal worth at a
                // higher price is a fault. The set keeps one copy of a fault that recurs over many
                // hours.
                if (dear->price > cheap->price && dear->worth <= cheap->worth)
                    faults.insert(Format("{0} brings {1} coins' worth for {2}, {3} {4} for {5}", dear->name,
                                         dear->worth, dear->price, cheap->name, cheap->worth, cheap->price));
            }
        }
    }
    EXPECT_THAT(faults, testing::IsEmpty());
    // Without sales from both sources, the check above could pass without having compared them.
    EXPECT_GT(std::ranges::count(sales, nullptr, &Sale::event), 0) << "No campaign sells anything";
    EXPECT_LT(std::ranges::count(sales, nullptr, &Sale::event), std::ssize(sales)) << "No event sells anything";
}

}
}
