#include "StandIns/Backend/BackendFixture.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Administration/AdministeredResources.h"
#include "StandIns/Backend/Campaigns/Campaigns.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"
#include "StandIns/Backend/Social/PlayerInboxes.h"

namespace StandIns {
namespace {

using Kelvane::CommonSdk::SettingSlip;
// Keys and indices from the root of a file.
using Place = std::vector<std::string>;

// Works on a copy of the files in content/backend, and adds entries of the kinds that are rare there.
struct SlipTest : BackendTest {
    SlipTest() {
        for (const auto &bundle : std::filesystem::directory_iterator("content/backend/bundles"))
            WriteFile(folder / "bundles" / bundle.path().filename() / "empty", "");
        for (const auto &file : std::filesystem::recursive_directory_iterator("content/backend"))
            if (const std::string name = file.path().lexically_relative("content/backend");
                name.ends_with(".json") && !name.starts_with("pages/") && !name.starts_with("bundles/"))
                Add(name.substr(0, name.size() - 5), Json::Parse(ReadFile(file.path())));
        Add("config/__gs", Tree("{'quests':{}}"));
        Add("games/other", Tree("{'level':7}"));
        Add("states/pidother", Tree("{'unlockedLevel':7}"));
        for (const char *name : {"a", "b"}) {
            Add(Format("inbox/{0}", name),
                Tree(Format("{{'type':'t','subject':'s','data':{{'subType':'t','quantity':1,'of':'inbox/{0}'}}}}",
                            name)));
            Add(Format("player-inbox/{0}", name),
                Tree(Format("{{'dataType':'t','ttl':99,'data':{{'of':'player-inbox/{0}'}}}}", name)));
        }
    }

    // Writes a file for the backend, and notes the keys in it that the tests damage. A key that recurs in a list's
    // items or a folder's files is noted only once. Skips a calendar event without new keys.
    void Add(const std::string &name, const Value &tree) {
        std::vector<Place> found;
        const std::string kind = name.substr(0, name.find('/'));
        const auto walk = [&](const auto &self, const Value &value, Place &place, const std::string &shape) -> void {
            if (shapes.insert(shape).second)
                found.push_back(place);
            const std::string key = place.empty() ? "" : place.back();
            // The walk ends at these values, since their content is mostly for the game, not for the backend.
            if (key == "data" || key == "p" || key == "l" || kind == "states" || kind == "games" ||
                (kind == "config" && !name.ends_with("__gs")))
                return;
            constexpr std::string_view tables[] = {"rewards", "subquests", "vars", "completion", "items", "groups"};
            const bool isTable =
                value.IsList() || std::ranges::count(tables, key) > 0 || (kind == "administration" && place.empty());
            const auto enter = [&](std::string_view member, const Value &content) {
                place.emplace_back(member);
                self(self, content, place, shape + "/" + std::string(isTable ? "*" : member));
                place.pop_back();
            };
            if (value.IsDictionary())
                for (const auto &[member, content] : value.AsDictionary())
                    enter(member, content);
            else if (value.IsList())
                for (size_t i = 0; i < value.AsList().Count(); ++i)
                    enter(ToText(i), value.AsList()[i]);
        };
        Place root;
        walk(walk, tree, root, name.substr(0, name.rfind('/')));
        if (found.empty() && kind == "calendar")
            return;
        files[name] = tree;
        places[name] = found;
        Write(name, tree);
    }
    std::string Write(const std::string &name, const Value &tree) {
        const std::string text = Json::Stringify(tree, true);
        WriteFile(folder / (name + ".json"), text);
        return text;
    }

    // How deep the entries lie in the file with this name; 0 if the whole file is one entry.
    static size_t DepthIn(std::string_view name) {
        return name == "people" ? 2 : name.starts_with("administration/") ? 1 : 0;
    }
    static Value WithOtherKind(const Value &tree, std::span<const std::string> place) {
        if (place.empty())
            return tree.IsText() ? Value(7) : Value("x");
        const Value changed = tree.Clone();
        if (changed.IsDictionary())
            changed.AsDictionary().Set(place[0], WithOtherKind(changed.AsDictionary()[place[0]], place.subspan(1)));
        else
            changed.AsList()[Parse<size_t>(place[0])] =
                WithOtherKind(changed.AsList()[Parse<size_t>(place[0])], place.subspan(1));
        return changed;
    }

    // Returns a copy of the tree in which the key at this place has an "x" appended.
    static Value WithMisspeltKey(const Value &tree, std::span<const std::string> place) {
        const Value changed = tree.Clone();
        if (place.size() > 1 && changed.IsList()) {
            Value &item = changed.AsList()[Parse<size_t>(place[0])];
            item = WithMisspeltKey(item, place.subspan(1));
        } else if (place.size() > 1) {
            changed.AsDictionary().Set(place[0], WithMisspeltKey(changed.AsDictionary()[place[0]], place.subspan(1)));
        } else {
            changed.AsDictionary().Set(place[0] + "x", changed.AsDictionary()[place[0]]);
            changed.AsDictionary().Remove(place[0]);
        }
        return changed;
    }
    // Whether the backend has a table of the keys allowed at this place. False for the calendar, whose keys the content
    // check covers.
    bool IsInTable(const std::string &name, const Place &place) const {
        const std::string kind = name.substr(0, name.rfind('/'));
        constexpr std::string_view kinds[] = {"campaigns",      "inbox",  "player-inbox",
                                              "administration", "people", "compliance"};
        // An entry's own key is an id or an index, so it isn't in a table. In "people", the keys one level above the
        // entries are, such as "signIns".
        if (std::ranges::count(kinds, kind) == 0 ||
            (place.size() <= DepthIn(name) && (kind != "people" || place.size() != 1)))
            return false;
        constexpr std::string_view free[] = {"bounds", "words", "analytics"};
        const std::span around(place.begin(), place.end() - 1);
        const Value parent = SettingSlip{{around.begin(), around.end()}}.ValueIn(files.at(name).AsDictionary());
        return !parent.IsList() && std::ranges::find_first_of(around, free) == around.end() &&
               (kind != "administration" || place.size() == 2);
    }

    // Returns what the backend serves for each entry in its files, by file and id, such as "people 901".
    std::map<std::string, std::string> Serve() {
        clock.SetUtcNow(DateTime(2025, 1, 6));
        TestBackend started(folder);
        std::map<std::string, std::string> served;
        const auto add = [&](std::string_view file, std::string_view name, const Value &tree) {
            served[Format("{0} {1}", file, name)] += Replace(Text(tree), started.Address(), "");
        };
        const auto addGift = [&](std::string_view usualName, const Value &data) {
            const Value name = ValueAt(data.AsDictionary(), "of");
            add(name.IsText() ? name.AsText() : usualName, "", data);
        };
        const auto withoutNumber = [](std::string_view id) { return id.substr(0, id.rfind('-')); };
        started.Steer<PlayerStates>()->StoreSocial("pidme", {{"unlockedLevel", 60}});

        std::vector<std::string> events;
        for (const Calendar::Entry &entry : started.Steer<Calendar>()->AllEntries())
            events.push_back(entry.name);
        started.Steer<Calendar>()->Choose(events);
        for (const auto &[root, tree] : started.Steer<LiveConfiguration>()->Tree())
            if (root != "__gs")
                add("config/" + std::string(root), "", tree);
            else
                for (const auto &[id, quest] : tree.AsDictionary()["quests"].AsDictionary())
                    if (!quest.AsDictionary().Has("mainQuest"))
                        add("calendar/" + std::string(quest.AsDictionary().Has("resettable") ? id : withoutNumber(id)),
                            "", quest);
        for (const Value &event :
             Get("POST", "/gem/v2/devices/me/userEvents?includeConfig=true", "{}")["userEvents"].AsList())
            add("calendar/" + std::string(event.AsDictionary()["eventId"].AsText()), "", event.AsDictionary()["event"]);
        for (const auto &[id, event] : Operate("pvp.getEvents", "{}")["events"].AsDictionary())
            add("calendar/" + std::string(withoutNumber(id)), "", event);

        Ask("dsu", "{'s':'pidsocial','u':{}}");
        for (const Value &message : Operate("_rm", "{'max':9}")["messages"].AsList())
            addGift("inbox/welcome", message.AsDictionary()["data"]);
        for (const Value &message : started.Steer<PlayerInboxes>()->MessagesOf("me"))
            addGift("", message.AsDictionary()["attributes"].AsDictionary()["data"]);

        for (const char *trigger : {"map_entry", "map_ready", "out_of_currency", "dynamic_storefront"})
            for (const Value &action : Get("POST", Format("/crm/devices/me/triggers/{0}/check", trigger),
                                           "{'identifiers':{'unlockedLevelId':60}}")["actions"]
                                           .AsList())
                add("campaigns/" + std::string(action.AsDictionary()["id"].AsText()), "",
                    action.AsDictionary()["data"]);
        for (const auto &[name, promotion] : Get("GET", "/crm/v2/game/me/check")["events"].AsDictionary())
            add("campaigns/" + std::string(name), "", ValueAt(promotion.AsDictionary(), "data"));

        for (const ResourceKind &kind : ResourceKind::All())
            for (const Dictionary &record :
                 started.Steer<AdministeredResources>()->All(AdministeredResources::Production, kind))
                add("administration/" + std::string(kind.name), record["id"].AsText(), record);
        for (const auto *persons : {&started.Steer<People>()->Players(), &started.Steer<People>()->SignIns()})
            for (const People::Person &person : *persons)
                add("people", person.account, person.name);
        for (const People::Team &team : started.Steer<People>()->Teams())
            add("people", team.id, team.name);
        return served;
    }
    Dictionary Get(const char *method, const std::string &path, std::string_view body = "") {
        const Answer answer = Fetch(method, path, body);
        EXPECT_EQ(answer.status, 200) << path << answer.body;
        return Json::Parse(answer.body).AsDictionary();
    }
    Dictionary Operate(std::string_view name, std::string_view parameters) {
        const Answer answer = Post("aOp", Format("{{'n':'{0}','p':{1}}}", name, parameters));
        return Json::Parse(answer.body).AsDictionary()["r"].AsDictionary()["r"].AsDictionary();
    }

    const std::filesystem::path folder = NewFolder();
    std::set<std::string> shapes;
    std::map<std::string, Value> files;
    std::map<std::string, std::vector<Place>> places;
};

}

// Unless it is reported, a misspelt key is as good as missing: a gift would lose its "limit", for example.
TEST_F(SlipTest, EachMisspeltKeyIsNamed) {
    std::map<std::string, std::vector<Place>> keys;
    for (const auto &[name, found] : places)
        for (const Place &place : found)
            if (IsInTable(name, place))
                keys[name].push_back(place);
    ASSERT_GT(keys["campaigns/gift"].size(), 5u);
    while (!keys.empty()) {
        std::vector<std::string> slips;
        for (auto &[name, left] : keys) {
            Place place = left.back();
            const Value tree = WithMisspeltKey(files[name], place);
            place.back() += "x";
            slips.push_back(Format("backend/{0}.json:{1}: There is no key \"{2}\"", name,
                                   Json::LineOf(Write(name, tree), place), place.back()));
            left.pop_back();
        }
        {
            const TestBackend started(folder);
        }
        const std::vector<std::string> errors = TakeErrors();
        for (const std::string &slip : slips)
            EXPECT_THAT(errors, testing::Contains(testing::StartsWith(slip)));
        for (const auto &[name, left] : keys)
            Write(name, files[name]);
        std::erase_if(keys, [](const auto &entry) { return entry.second.empty(); });
    }
}

// The game would never offer a campaign without its required keys, and would delete a message without them.
TEST_F(SlipTest, WhatLacksSomethingThatItsTypeNeedsIsNamedAndLeftOut) {
    const auto campaign = [](std::string_view action) {
        return Format("{{'triggers':['map_entry'],'action':{{{0}}}}}", action);
    };
    const std::tuple<const char *, std::string, const char *> cases[] = {
        {"campaigns/a", campaign("'type':'sale','data':{'bundle':{'Coins':5}}"), "action.data: It needs \"sku\""},
        {"campaigns/b", campaign("'type':'gift','data':{'bundleData':{'Coins':{'quantity':5}}}"),
         "action.data.bundleData.Coins: It needs \"amount\""},
        {"campaigns/c", campaign("'type':'gift','data':{'bundle':{}}"), "action.data.bundle: It is empty"},
        {"campaigns/d", campaign("'type':'webLink','data':{'link':{}}"), "action.data.link: It needs \"url\""},
        {"campaigns/e", campaign("'type':'mapBadge'"), "action: It needs \"linkedAction\""},
        {"campaigns/f", campaign("'type':'mapBadge','linkedAction':{'type':'gift'}"),
         "action.linkedAction: It needs \"data\""},
        {"campaigns/g", "{'triggers':['map_entry'],'until':1799366400,'action':{'type':'custom'}}",
         "\"until\" has to be a time since 2000, in milliseconds since 1970"},
        {"campaigns/h",
         "{'triggers':['map_ready'],'promotion':{'type':'x','popup':'p','assignmentEndtime':1799366400000}}",
         "promotion.assignmentEndtime: expected true or false, found a number"},
        {"campaigns/i", "{'triggers':['map_ready'],'promotion':{'popup':'p'}}", "promotion: It needs \"type\""},
        {"inbox/a", "{'type':'gift','data':{'quantity':5}}", "data: It needs \"subType\""},
        {"inbox/b", "{'type':'adminGift','data':{'subType':'Coins','amount':5}}", "data: It needs \"quantity\""},
        {"player-inbox/a", "{'dataType':'team_reward','ttl':9,'data':{'RewardKey':'Coins'}}",
         "data: It needs \"Quantity\""},
        {"administration/actions", "{'a':{'type':'configChange','template':{'templateInputs':{'delta':[]}}}}",
         "template.templateInputs: It needs \"deltas\""},
        {"administration/modifications", "{'m':{'name':'m','actions':[]}}", "It needs \"state\""},
    };
    FileSet wrong;
    std::vector<std::string> errors;
    for (const auto &[name, tree, problem] : cases) {
        wrong[std::string(name) + ".json"] = tree;
        errors.push_back(Format("backend/{0}.json:1: {1}", name, problem));
    }
    backend.ReadSeed(NewFolder(wrong));
    EXPECT_THAT(TakeErrors(), testing::UnorderedElementsAreArray(errors));
    EXPECT_TRUE(backend.Steer<Campaigns>()->All().empty());
}

TEST_F(SlipTest, WhatTheClientReadsIsNoSlip) {
    backend.ReadSeed(NewFolder({
        {"campaigns/older/card.json", "{'assets':[]}"},
        {"campaigns/older-one.json", "{'triggers':['map_entry'],'promotion':{'type':'x','popup':'card','analytics':{},"
                                     "'startTime':0,'endTime':1899366400000,'ts':1899366400000,'runTime':60000,"
                                     "'assignmentEndtime':true,'completes':null,'limits':null}}"},
        {"campaigns/since-ever.json",
         "{'triggers':['map_entry'],'from':0,'action':{'type':'custom','endTs':1899366400000}}"},
        {"inbox/wearable.json", "{'type':'adminGift','data':{'subType':'grant_wearable','wearable':'Scarf'}}"},
        {"inbox/portal.json", "{'type':'adminGift','data':{'subType':'grant_mmb_portal'}}"},
        {"calendar/older.json", "{'length':2,'quest':{'rewards':{'prize':{'type':'Coins','value':5}}}}"},
        {"calendar/growing.json",
         "{'length':2,'numbered':true,'quest':{'rewards':{'prize':{'type':'Coins','amount':'{n}'}}}}"},
    }));
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    EXPECT_EQ(backend.Steer<Campaigns>()->All().size(), 2u);
    EXPECT_EQ(backend.Steer<Calendar>()->AllEntries().size(), 2u);
}

// A list of changes that lacks its outer brackets is left out, as it could make the requests of all players fail.
TEST_F(SlipTest, ChangesWithoutTheirBracketsReachNobody) {
    Write("administration/modifications", Tree("{'m':{'name':'m','state':'Released','actions':['a']}}"));
    for (const auto &[deltas, islands] : {std::pair("[['game.maxEpisodes',3]]", 3), {"['game.maxEpisodes',3]", 0}}) {
        Write("administration/actions",
              Tree(std::string("{'a':{'name':'a','type':'configChange','template':{'templateInputs':{'deltas':") +
                   deltas + "}}}}"));
        const TestBackend started(folder);
        Exchange("h", "{'device':{'id':'" + device + "'}}");
        EXPECT_EQ(Ask("nop"), "{'s':true}");
        EXPECT_EQ(
            Data::OptPath<int32_t>(Tree(Exchange("c", "{'cmd':'sfc'}")).AsDictionary(), 0, "c", "game", "maxEpisodes"),
            islands);
    }
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::StartsWith("backend/administration/actions.json:")));
}

// Each value in the files is once replaced by one of another type, and once left out.
TEST_F(SlipTest, OneSlipCostsOnlyItself) {
    const std::map<std::string, std::string> usual = Serve();
    size_t rounds = 0;
    for (const auto &[name, found] : places)
        rounds = std::max(rounds, found.size());
    for (size_t round = 0; round < 2 * rounds; ++round) {
        const bool isLeftOut = round >= rounds;
        // For each file, how its errors may begin: with the line of the slip, or of a value around it.
        std::map<std::string, std::set<std::string>> slips;
        // The files that may lose several entries, because the slip has replaced a value that contains them. All other
        // files may lose only one.
        std::set<std::string> broken;
        size_t turn = 0;
        for (const auto &[name, found] : places) {
            // Each file begins at another index. Otherwise the small files would all get their slips in the first
            // rounds.
            const size_t index = (round + turn++ * 7) % rounds;
            // Skips the file if it has no value with this index. A whole entry is never left out, as the backend can't
            // know that one is missing.
            if (index >= found.size() || (isLeftOut && found[index].size() <= DepthIn(name)))
                continue;
            const Place &place = found[index];
            if (place.size() < DepthIn(name))
                broken.insert(name);
            Value tree = files[name].Clone();
            if (isLeftOut)
                SettingSlip{place}.TakeFrom(tree.AsDictionary());
            else
                tree = WithOtherKind(tree, place);
            const std::string text = Write(name, tree);
            for (Place part = place;; part.pop_back()) {
                slips[name].insert(Format("backend/{0}.json:{1}", name, Json::LineOf(text, part)));
                if (part.empty())
                    break;
            }
        }
        const std::map<std::string, std::string> served = Serve();
        const std::vector<std::string> errors = TakeErrors();
        std::set<std::string> named;
        for (const std::string &error : errors) {
            const size_t line = error.find(".json:") + 6;
            const std::string name = error.substr(8, line - 14);
            named.insert(name);
            // A popup with a slip may be left out. Then the campaign that names it reports an error, too.
            EXPECT_TRUE(slips[name].contains(error.substr(0, error.find(':', line))) ||
                        Contains(error, "There is no popup"))
                << error;
        }
        std::map<std::string, int> missing;
        for (const auto &[entry, text] : usual) {
            const std::string name = entry.substr(0, entry.find(' '));
            const auto now = served.find(entry);
            if (now == served.end()) {
                EXPECT_TRUE(named.contains(name) && (++missing[name] == 1 || broken.contains(name))) << entry;
            } else if (!slips.contains(name)) {
                EXPECT_EQ(now->second, text);
            }
        }
        for (const auto &[name, lines] : slips)
            Write(name, files[name]);
    }
}

}
