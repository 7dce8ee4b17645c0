/*
 * Tests the backend's administration: records are created, filtered and moved through their states
 * over HTTP, and then players' requests show what has become of them. Most tests share a fixture
 * that sends requests with the key, creates modifications that set the number of islands, and
 * reads that number back as a client would. A modification passes through testing and approval
 * before a push releases it. Device groups, cohorts and A/B tests then decide who gets it. Further
 * tests cover the filter language, malformed records, the page for approvals, uploads, planned
 * failures and the seed.
 */
#include "StandIns/Backend/BackendFixture.h"

#include "Foundation/Format.h"
#include "Hostside/Web/SharedSecret.h"
#include "StandIns/Backend/Administration/LiveAdjustments.h"
#include "StandIns/Backend/Administration/ResourceFilter.h"
#include "StandIns/Backend/Archive.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// Puts the values in place of "$0", "$1" and so on. Format would take the braces of JSON for its own.
template <typename... Values>
static std::string Fill(std::string text, const Values &...values) {
    // The values go in from left to right, each over the whole text, so a value that contains "$1"
    // would itself be filled by the next one. A place has a single digit, which allows ten values.
    char place = '0';
    ((text = Replace(text, std::string{'$', place++}, Format("{0}", values))), ...);
    return text;
}

// Returns the ids of the records that the filter lets through, of a few sample ones.
static std::string Found(std::string_view filter, std::string_view order = "") {
    std::vector<Dictionary> records;
    // The samples are written with single quotes for legibility. Replacing them turns o\'hara into
    // o\"hara, and the second replacement makes that o'hara.
    for (const char *text : {"{'id':'m1','name':'Test 10%','state':'QA','updatedAt':5,'tags':['a','b']}",
                             "{'id':'m2','name':'attest','state':'Setup','updatedAt':30}",
                             "{'id':'o\\'hara','name':'test_b','state':'Released','updatedAt':4,'tags':['b']}",
                             "{'id':'m4','name':null,'state':'Setup','updatedAt':7}"})
        records.push_back(Json::Parse(Replace(Replace(text, "'", "\""), "\\\"", "'")).AsDictionary());
    // Every name but "nmae" passes for a column, so a misspelt one can be told from one that a
    // record merely lacks.
    const ResourceFilter::IsMember isMember = [](std::string_view name) { return name != "nmae"; };
    std::string ids;
    // An error's message takes the place of the ids, so that one table can hold good and bad
    // filters.
    try {
        const ResourceFilter wanted(filter, isMember);
        SortResources(records, order, isMember);
        for (const Dictionary &record : records)
            ids += wanted.Admits(record) ? std::string(record["id"].AsText()) + " " : "";
    } catch (const FormatError &error) {
        return error.Message();
    }
    return ids;
}

TEST(ResourceFilterTest, FindsRecordsByTheirColumns) {
    // Column names are written with underscores: updated_at finds updatedAt. LIKE heeds case and
    // ILIKE doesn't, so 'test%' finds "Test 10%" only with the latter. An underscore stands for
    // one character, and a backslash makes a percent sign literal. Numbers are compared as numbers
    // even if quoted: updated_at >= '5' lets 30 through, which as text would come before 5.
    const std::pair<const char *, const char *> filters[] = {
        {"", "m1 m2 o'hara m4 "},
        {"((id IN ('m1','o''hara')) or (state IN ('Setup')) and (name ILIKE 'test%'))", "m1 o'hara "},
        {"(id = 'm1' OR state = 'Setup') AND updated_at > 6", "m2 m4 "},
        {"id='m1'%20AND%20state IN ('QA')", "m1 "},
        {"name = 'a%20b' or id = 'm1'", "m1 "},
        {"name LIKE 'test%'", "o'hara "},
        {"name ILIKE '%TEST'", "m2 "},
        {"name LIKE '%10\\%'", "m1 "},
        {"name LIKE 'test__'", "o'hara "},
        {"'b' = ANY(tags)", "m1 o'hara "},
        // Null matches neither LIKE nor NOT LIKE.
        {"NOT name LIKE 'test%'", "m1 m2 "},
        {"name NOT LIKE 'test%' OR updated_at = 7", "m1 m2 m4 "},
        {"state NOT IN ('Setup', 'QA')", "o'hara "},
        {"updated_at >= '5' AND updated_at <> 7", "m1 m2 "},
        {"nmae = 'x'", "There is no column nmae"},
        {"name = 'x", "A text in the filter has no end"},
        {"name = 'x') OR ('1' = '1'", "The filter has a wrong \")\""},
        {"name =", "The filter ends too early"},
    };
    for (const auto &[filter, ids] : filters)
        EXPECT_EQ(Found(filter), ids) << filter;
    // The states come in alphabetical order, and within Setup the later m2 (30) precedes m4 (7).
    // By name, capitals sort before small letters, and null comes last even in descending order.
    EXPECT_EQ(Found("", "state, updated_at DESC"), "m1 o'hara m2 m4 ");
    EXPECT_EQ(Found("", "name DESC"), "o'hara m2 m1 m4 ");
    EXPECT_EQ(Found(std::string(5000, '(')), "The filter is nested too deeply");
    // A long chain of ORs isn't nested, so it must pass where 5000 brackets are refused.
    std::string many = "id = 'm1'";
    for (int i = 0; i < 50'000; ++i)
        many += " OR id = 'm2'";
    EXPECT_EQ(Found(many), "m1 m2 ");
}

class AdministrationTest : public BackendTest {
protected:
    Answer Administer(const char *method, const std::string &path, std::string_view body = "") {
        return Fetch(method, "/administration/" + path, body, {{"x-api-key", AdministrationKey::Current()}});
    }
    // Returns the record in the answer, or the answer's status if that isn't 200.
    Value Record(const char *method, const std::string &path, std::string_view body = "") {
        const Answer answer = Administer(method, path, body);
        return answer.status == 200 ? Json::Parse(answer.body).AsDictionary()["data"] : Value(answer.status);
    }
    // Returns the new record's id or, if the backend refuses the record, the status as text, such
    // as "409". Tests compare the result with either.
    std::string Create(const std::string &kind, const std::string &record) {
        const Value made = Record("POST", "production/" + kind, "{'data':" + record + "}");
        return made.IsDictionary() ? std::string(made.AsDictionary()["id"].AsText()) : Text(made);
    }
    // A modification with one action that sets the number of islands.
    std::string Islands(int32_t count, int32_t priority, std::initializer_list<const char *> states,
                        const std::string &more = "") {
        const std::string action =
            Create("actions", Fill("{'name':'a','type':'configChange','template':{'templateInputs':{'deltas':"
                                   "[['game.maxEpisodes',$0]]}}}",
                                   count));
        // The text in `more` is put in as it is, right after the actions, so it has to begin with
        // a comma.
        const std::string id = Create("modifications", Fill("{'name':'$0 islands','priority':$1,'actions':['$2']$3}",
                                                            count, priority, action, more));
        MoveThrough("modifications/" + id, states);
        return id;
    }
    // Takes the record through the states in the given order. Released can't be set like the
    // others: it comes from a push, which names no record and whose status isn't checked here, so
    // callers have to look at the outcome.
    void MoveThrough(const std::string &path, std::initializer_list<const char *> states) {
        for (const std::string state : states) {
            if (state == "Released")
                Administer("POST", "production/games/tarrowby/changes/push", "{'data':{'overrideObjects':null}}");
            else
                EXPECT_EQ(
                    Administer("PUT", "production/" + path + "/state", "{'data':{'state':'" + state + "'}}").status,
                    200);
        }
    }
    // Returns the number of islands in the configuration that a new client gets, and stores its fingerprint in
    // `fingerprint`.
    int32_t IslandsOfPlayer() {
        const Dictionary news = Tree(Exchange("c", "{'cmd':'sfc'}")).AsDictionary();
        // "none" means that the answer has no fingerprint at all, while a fingerprint of null is
        // stored as "null".
        fingerprint = news.Has("cf") ? Replace(Text(news["cf"]), "'", "") : "none";
        // Gives 0 if the configuration doesn't set the number. Several tests take 0 as the sign
        // that no modification applies.
        return Data::OptPath<int32_t>(news, 0, "c", "game", "maxEpisodes");
    }

    // The whole way to the players, in the order in which the backend accepts it.
    static constexpr auto Release = {"QA", "QAApproved", "PendingRelease", "Released"};
    std::string fingerprint;
};

TEST_F(AdministrationTest, RecordsAreKeptForWhoHasTheKey) {
    EXPECT_EQ(Fetch("GET", "/administration/production/apiKeys/me").status, 401);
    EXPECT_EQ(Fetch("GET", "/administration/production/apiKeys/me", "", {{"x-api-key", "guessed"}}).status, 401);
    EXPECT_EQ(Administer("GET", "elsewhere/apiKeys/me").status, 404);
    // The id is read in staging and compared with a record in production, so a key has the same id
    // in both.
    const std::string author =
        "apiKey:" +
        std::string(Json::Parse(Administer("GET", "staging/apiKeys/me").body).AsDictionary()["id"].AsText());

    // The backend chooses the state itself, replaces the empty id with a new one and drops fields
    // that it doesn't know. The record exists only in the environment where it was created.
    const std::string id = Create("modifications", "{'id':'','name':'a','state':'Released','priority':3,'odd':1}");
    const std::string path = "production/modifications/" + id;
    const Dictionary made = Record("GET", path).AsDictionary();
    EXPECT_EQ(made["state"], Value("Setup"));
    EXPECT_EQ(made["createdBy"], Value(author));
    EXPECT_FALSE(made.Has("odd"));
    EXPECT_EQ(Record("GET", "staging/modifications/" + id), Value(404));

    // PATCH keeps the fields that it isn't given, so the priority is still 3. PUT replaces the
    // record, so the priority is gone.
    EXPECT_EQ(Record("PATCH", path, "{'data':{'name':'b'}}").AsDictionary()["priority"], Value(int64_t(3)));
    EXPECT_FALSE(Record("PUT", path, "{'data':{'name':'c'}}").AsDictionary().Has("priority"));
    EXPECT_EQ(Record("PUT", path, "{'data':{'name':'c','priority':'high'}}"), Value(400));
    EXPECT_EQ(Record("PUT", path, "{'data':{'name':''}}"), Value(400));
    // A delta is a pair of a path and a value, and an index within the path must be a number.
    for (const auto &[delta, isOne] : {std::pair("'x'", false), {"['x[y]',1]", false}, {"['x.y[20].z',1]", true}})
        EXPECT_EQ(Create("actions", Fill("{'name':'a','type':'configChange','template':{'templateInputs':"
                                         "{'deltas':[$0]}}}",
                                         delta)) != "400",
                  isOne)
            << delta;

    // Only an approved record can be put into PendingRelease or Released.
    for (const auto &[state, status] : {std::pair("PendingRelease", 409), {"QA", 200}, {"Released", 409}})
        EXPECT_EQ(Administer("PUT", path + "/state", Fill("{'data':{'state':'$0'}}", state)).status, status);

    // Tools look for many names at once, so a query can be very long.
    EXPECT_TRUE(Record("GET", "production/modifications?query=id%3D'" + std::string(100'000, 'x') + "'").IsList());

    Create("modifications", "{'name':'d'}");
    // The records are now named "c" and "d", as the refused changes left the first one alone. The
    // page holds only the second, but the total still counts both.
    const Dictionary page =
        Json::Parse(Administer("GET", "production/modifications?offset=1&limit=1&order=name").body).AsDictionary();
    EXPECT_EQ(page["total"], Value(int64_t(2)));
    EXPECT_EQ(page["data"].AsList()[0].AsDictionary()["data"].AsDictionary()["name"], Value("d"));
    EXPECT_EQ(Record("GET", "production/qa/modifications").AsList().Count(), 1u);
    // The blanks are encoded twice: "%2520" arrives in the filter as "%20", which the filter
    // itself reads as a blank.
    EXPECT_EQ(
        Record("GET", "production/modifications?query=updated_by%3D%27" + author + "%27%2520AND%2520name%3D%27d%27")
            .AsList()
            .Count(),
        1u);

    EXPECT_EQ(Administer("DELETE", path).status, 200);
    EXPECT_EQ(Administer("DELETE", path).status, 404);
    // Wiping the backend leaves the administered records in place: the one named "d" is still
    // there.
    backend.Wipe();
    EXPECT_EQ(Record("GET", "production/modifications").AsList().Count(), 1u);
}

TEST_F(AdministrationTest, ModificationsReachPlayersByStatePriorityAndDeviceGroup) {
    const std::string description = "{'device':{'id':'d1','ostrel':'o1'}}";
    Exchange("h", description);
    backend.Steer<LiveConfiguration>()->Change("game.maxEpisodes", 8);
    // Neither is released: d stays in Setup and c in QA. So the player gets the 8 of the live
    // configuration, without a fingerprint.
    const std::string d = Islands(3, 0, {}), c = Islands(7, 5, {"QA"});
    EXPECT_EQ(IslandsOfPlayer(), 8);
    EXPECT_EQ(fingerprint, "none");

    // Both are released and set the same value. The higher priority wins, so there are 10 islands
    // and not 9. The fingerprint lists the modifications by rising priority.
    const std::string a = Islands(9, 10, Release), b = Islands(10, 20, Release);
    EXPECT_EQ(IslandsOfPlayer(), 10);
    const std::string released = fingerprint;
    const Dictionary known = Record("GET", "production/config/fingerprints/" + released).AsDictionary();
    EXPECT_EQ(Text(known["mods"]), "['" + a + "','" + b + "']");

    // The closing brace is left out, so that the text can be extended with blocked modifications
    // further down.
    const std::string marks = "{'name':'mine','ostrels':['o1'],'allowed':{'modifications':['" + c + "','" + d + "']}";
    const std::string group = Create("deviceGroups", marks + "}");
    // The group lets this device have c and d as well, but b still has the highest priority. Only
    // the fingerprint shows the difference.
    EXPECT_EQ(IslandsOfPlayer(), 10);
    EXPECT_NE(fingerprint, released);
    EXPECT_EQ(Create("deviceGroups", "{'name':'other','ostrels':['o1']}"), "409");
    // With a and b blocked, c (priority 5, 7 islands) outranks d (priority 0, 3 islands).
    Record("PUT", "production/deviceGroups/" + group,
           "{'data':" + marks + ",'blocked':{'modifications':['" + a + "','" + b + "']}}}");
    EXPECT_EQ(IslandsOfPlayer(), 7);
    // A device outside the group gets the released configuration, with the same fingerprint as
    // before.
    device = "another phone";
    Exchange("h", "{'device':{'ostrel':'o2'}}");
    EXPECT_EQ(IslandsOfPlayer(), 10);
    EXPECT_EQ(fingerprint, released);

    // Players with different configurations also get different tokens.
    const auto token = [&](const std::string &player) {
        return Fetch("POST", "/1/dev/games/tarrowby/tokens", "{'server':{'clientId':'" + player + "'}}").body;
    };
    EXPECT_NE(token(backend.Player()), token("somebody"));

    // Clients get a new fingerprint after a modification is deleted, even if their configuration stays the same.
    // Without any modification, it is null.
    const auto version = [&] { return Text(Tree(Exchange("c", "{'cmd':'sfc'}")).AsDictionary()["v"]); };
    const std::string held = version();
    // A client that names the version it already holds is told that there is nothing new.
    EXPECT_EQ(Exchange("c", "{'a':" + held + "}"), "none");
    Administer("DELETE", "production/modifications/" + a);
    EXPECT_THAT(Exchange("c"), testing::HasSubstr("'d':[],'l':['10 islands'],'cf':'"));
    Administer("DELETE", "production/modifications/" + b);
    EXPECT_THAT(Exchange("c"), testing::HasSubstr("'d':[['game.maxEpisodes',8]],'l':[],'cf':null"));
    EXPECT_EQ(Exchange("c", "{'a':" + version() + "}"), "none");
}

// Neither a changed action of a released modification nor a waiting hotfix reaches players before the next approval.
TEST_F(AdministrationTest, PlayersKeepWhatWasApprovedUntilTheNextApproval) {
    Exchange("h", "{'device':{'ostrel':'o1'}}");
    const std::string id = Islands(5, 1, Release), path = "production/modifications/" + id;
    const std::string action(Record("GET", path).AsDictionary()["actions"].AsList()[0].AsText());
    // The released modification refers to this action, but players keep the 5 islands that were
    // approved with it.
    Record("PATCH", "production/actions/" + action,
           "{'data':{'template':{'templateInputs':{'deltas':[['game.maxEpisodes',7]]}}}}");
    EXPECT_EQ(IslandsOfPlayer(), 5);
    MoveThrough("modifications/" + id, {"PendingHotfix"});
    const std::string more = Create("actions", "{'name':'b','type':'configChange','template':{'templateInputs':"
                                               "{'deltas':[['game.maxEpisodes',8]]}}}");
    Record("PATCH", path, Fill("{'data':{'actions':['$0','$1']}}", action, more));
    EXPECT_EQ(IslandsOfPlayer(), 5);

    device = "tester's phone";
    // A device group that allows the modification sees it as it stands now. Its actions set 7 and
    // then 8, and the later one wins.
    Exchange("h", "{'device':{'ostrel':'o2'}}");
    Create("deviceGroups", Fill("{'name':'mine','ostrels':['o2'],'allowed':{'modifications':['$0']}}", id));
    EXPECT_EQ(IslandsOfPlayer(), 8);
    const std::string snapshot = Administer("GET", "production/config/snapshots/" + fingerprint).body;
    EXPECT_THAT(snapshot, testing::HasSubstr("\"maxEpisodes\":8"));

    device = "phone";
    EXPECT_EQ(IslandsOfPlayer(), 5);
    // The new approval brings the waiting actions to the first device as well.
    MoveThrough("modifications/" + id, {"Released"});
    EXPECT_EQ(IslandsOfPlayer(), 8);
}

TEST_F(AdministrationTest, CohortsGoByTheClientAndTheState) {
    // The rules below are judged against this client and state: app 1.10.0 on Android in NZ, level
    // 20 and three sessions.
    Exchange("h", "{'version':{'app':'1.10.0'},'device':{'platform':'android'},'locale':{'country':'NZ'}}");
    backend.Steer<PlayerStates>()->Store(backend.Player(),
                                         Tree("{'unlockedLevel':20,'sessions':{'sessionCount':3}}").AsDictionary());
    // Versions are compared part by part, so 1.10 is later than 1.9. Platforms match regardless of
    // case. The range '15-25' holds level 20, while '21-' has no upper end and starts too late.
    // Three sessions lie in the gap between 1 to 2 and 5 upwards.
    const std::pair<const char *, bool> rules[] = {
        {"'countries':{'include':['AU','NZ']}", true},
        {"'countries':{'include':['AU']}", false},
        {"'platforms':{'exclude':['Android']}", false},
        {"'appVersions':{'include':['1.9',{'>=':'1.10'}]}", true},
        {"'appVersions':{'exclude':[{'>':'1.9'}]}", false},
        {"'maxLevels':{'include':['15-25']}", true},
        {"'maxLevels':{'include':['21-']}", false},
        {"'expressions':['unlockedLevel >= 20','client.locale.country == \\u0022NZ\\u0022']", true},
        {"'expressions':['unlockedLevel > 20']", false},
        {"'isPayer':true", false},
        {"'isPayer':false", true},
        {"'sessionCnt':{'include':[{'from':1,'to':2},{'from':5}]}", false},
        {"'customCohortProperties':{'unlockedLevel':{'numProperty':{'include':[{'from':20}]}}}", true},
        // The backend can't answer these rules, so they count as met.
        {"'expressions':['unlockedLevel >']", true},
        {"'graphQlProperties':['x']", true},
        {"'firstPurchaseAmount':{'include':[{'from':5}]}", true},
    };
    std::string last;
    for (const auto &[rule, isIn] : rules) {
        const std::string cohort = Create("cohorts", Fill("{'name':'c',$0}", rule));
        last = Islands(4, 1, Release, ",'cohorts':['" + cohort + "']");
        EXPECT_EQ(IslandsOfPlayer() == 4, isIn) << rule;
        // Without this, a modification whose cohort fits would still give 4 islands in the next
        // round.
        Administer("DELETE", "production/modifications/" + last);
    }
    // The first cohort wants a payer, which this player isn't; the second has no rules and takes
    // everybody. With OR one of them is enough. With AND the modification doesn't apply, or its
    // higher priority would give 6 islands.
    const std::string out = Create("cohorts", "{'name':'c','isPayer':true}"), in = Create("cohorts", "{'name':'c'}");
    Islands(5, 1, Release, Fill(",'cohorts':['$0','$1'],'cohortPolicy':'OR'", out, in));
    Islands(6, 2, Release, Fill(",'cohorts':['$0','$1'],'cohortPolicy':'AND'", out, in));
    EXPECT_EQ(IslandsOfPlayer(), 5);
}

TEST_F(AdministrationTest, ATestGivesEachBucketItsGroup) {
    // Bucket 1 is the group FEW and gets 2 islands. Bucket 0 is REST, which has no actions and so
    // leaves the number unset.
    const std::string few = Create("actions", "{'name':'few','type':'configChange','template':{'templateInputs':"
                                              "{'deltas':[['game.maxEpisodes',2]]}}}");
    const std::string test =
        "{'name':'t','modulus':2,'groups':{'FEW':{'modulusResults':{'ranges':[{'start':1,'end':1}]},"
        "'actions':['" +
        few + "']},'REST':{'modulusResults':{'ranges':[{'start':0,'end':0}]}}}}";
    const std::string id = Create("abtests", test);
    MoveThrough("abtests/" + id, Release);
    std::set<std::string> fingerprints;
    for (int i = 0; i < 12; ++i) {
        device = "phone " + ToText(i);
        Exchange("h", "{'device':{'id':'" + device + "'}}");
        const int32_t bucket = LiveAdjustments::BucketOf(Tree(test).AsDictionary(), backend.Player());
        EXPECT_EQ(IslandsOfPlayer(), bucket == 1 ? 2 : 0);
        fingerprints.insert(fingerprint);
    }
    // Devices in the same group share a fingerprint, and REST has one of its own though it changes
    // nothing. Two fingerprints also prove that both buckets occurred among the twelve devices.
    EXPECT_EQ(fingerprints.size(), 2u);
    for (const auto &[group, islands] : {std::pair("FEW", 2), {"REST", 0}}) {
        device = group;
        Exchange("h", Fill("{'device':{'id':'$0'}}", group));
        // The group forces the device into the named group of the test, whatever its bucket would
        // be.
        Create("deviceGroups", Fill("{'name':'g','devices':['$0'],'forced':{'abtests':{'$1':'$0'}}}", group, id));
        EXPECT_EQ(IslandsOfPlayer(), islands);
    }
}

TEST_F(AdministrationTest, NoRecordEndsTheRequestsOfPlayers) {
    Exchange("h", "{'device':{'id':'" + device + "'}}");
    Create("deviceGroups", "{'name':'g','forced':7,'allowed':{'modifications':{'a':[]},'abtests':[{}]},'blocked':[]}");
    // This group names the current device, so its malformed parts are really read when the player
    // asks.
    Create("deviceGroups",
           "{'name':'g','devices':['" + device + "'],'forced':{'abtests':{'x':{}}},'blocked':{'abtests':1}}");
    for (const char *rule :
         {"'countries':7", "'countries':{'include':7,'exclude':[{},null]}", "'customCohortProperties':[1]",
          "'customCohortProperties':{'a':1,'b':{'expression':{},'numProperty':{'include':[7,{'from':{}}]}}}",
          "'appVersions':{'include':[7,{'>':7},{}]}", "'maxLevels':{'exclude':['-','a-b',7]}"}) {
        const std::string cohort = Create("cohorts", Fill("{'name':'c',$0}", rule));
        // One cohort has malformed rules and the other doesn't exist. In either case the player's
        // request must be answered as usual.
        Islands(4, 1, Release, ",'cohorts':['" + cohort + "','missing'],'cohortPolicy':'OR'");
        EXPECT_EQ(Ask("nop"), "{'s':true}") << rule;
    }
    for (const char *groups :
         {"7", "{'A':7}", "{'A':{'modulusResults':{'ranges':{}}}}",
          "{'A':{'modulusResults':{'ranges':[7,{'start':'a','end':'b'}]},'actions':{}}}",
          "{'A':{'modulusResults':{'ranges':[{'start':0,'end':99}]},'actions':[7,{},'missing']}}"}) {
        // Besides malformed groups, the modulus is negative, so finding the bucket has to cope
        // with that too.
        const std::string id = Create("abtests", Fill("{'name':'t','modulus':-3,'groups':$0}", groups));
        MoveThrough("abtests/" + id, Release);
        EXPECT_EQ(Ask("nop"), "{'s':true}") << groups;
    }
    // Actions with such deltas may have been stored before the backend refused them.
    for (const char *deltas : {"['game.maxEpisodes',3]", "[[]]", "{}", "7"}) {
        const Dictionary action =
            Tree(Fill("{'type':'configChange','template':{'templateInputs':{'deltas':$0}}}", deltas)).AsDictionary();
        // Added directly to the stored resources, because a request with some of these deltas
        // would be refused.
        const std::string id(backend.Steer<AdministeredResources>()
                                 ->Add("production", *ResourceKind::Find("actions"), action, "")["id"]
                                 .AsText());
        MoveThrough("modifications/" + Create("modifications", Fill("{'name':'m','actions':['$0']}", id)), Release);
        EXPECT_EQ(Ask("nop"), "{'s':true}") << deltas;
    }
}

TEST_F(AdministrationTest, OnlyItsOwnPageApprovesWhatItShows) {
    const std::string page = "/console/production/home/pending_changes";
    const std::string id = Create("modifications", "{'name':'<b>&'}");
    MoveThrough("modifications/" + id, {"QA", "QAApproved", "PendingRelease"});
    const std::string shown = Fetch("GET", page).body;
    // The record's name contains markup, which the page has to show as text.
    EXPECT_THAT(shown, testing::HasSubstr("&lt;b&gt;&amp;</a>"));
    EXPECT_THAT(shown, testing::Not(testing::HasSubstr(AdministrationKey::Current())));
    EXPECT_EQ(Fetch("GET", "/console/production/adjustments/mods/" + id).status, 200);
    EXPECT_EQ(Fetch("GET", "/console/staging/adjustments/mods/" + id).status, 404);

    // The searched text is 20 characters long, so `at` is where the token begins. It ends at the
    // next quote.
    const size_t at = shown.find("name=\"token\" value=\"") + 20;
    const std::string token = "token=" + shown.substr(at, shown.find('"', at) - at);
    const std::string change = "&modifications/" + id + "=";
    const auto state = [&] { return Record("GET", "production/modifications/" + id).AsDictionary()["state"]; };
    EXPECT_EQ(Fetch("POST", page, "token=guessed" + change + "PendingRelease").status, 403);
    // The form says which state the page showed. If the record is in another one, nothing is
    // approved, even with the right token.
    Fetch("POST", page, token + change + "PendingRemove");
    EXPECT_EQ(state(), Value("PendingRelease"));
    EXPECT_EQ(Fetch("POST", page, token + change + "PendingRelease").status, 200);
    EXPECT_EQ(state(), Value("Released"));
}

TEST_F(AdministrationTest, FilesAreUploadedAloneOrInAnArchive) {
    // Builds the form by hand: three text fields, then the file, each part ended by a line break
    // and the boundary "B". The file is always named l1.json, even if its content is an archive.
    const auto upload = [&](const std::string &path, const std::string &folder, const std::string &content) {
        std::string body;
        for (const auto &[name, value] : {std::pair("type", std::string("DLC")), {"path", folder}, {"gameId", "g"}})
            body += Fill("--B\r\nContent-Type: text/plain\r\nContent-Disposition: form-data; name=\"$0\"\r\n\r\n$1\r\n",
                         name, value);
        body += "--B\r\nContent-Type: application/octet-stream\r\n"
                "Content-Disposition: form-data; name=\"file\"; filename=\"l1.json\"\r\n\r\n" +
                content + "\r\n--B--\r\n";
        auto request =
            std::make_unique<WebRequest>("POST", backend.Address() + "/administration/production/assets/" + path);
        request->SetHeader("x-api-key", AdministrationKey::Current());
        request->SetHeader("Content-Type", "multipart/form-data; boundary=B");
        request->SetBody(ByteView(body).Copy());
        request->Send();
        Step();
        EXPECT_EQ(request->ResponseCode(), 200);
        return Json::Parse(ByteView(request->Body()).Text()).AsDictionary();
    };
    // The length is given because the text contains a zero byte. The content also ends with a line
    // break, so only the one that the form adds after it may be cut off.
    const std::string odd("a\0\xff\r\n", 5);
    const std::string url(upload("upload", "a/b/", odd)["data"].AsDictionary()["url"].AsText());
    EXPECT_EQ(Fetch("GET", url.substr(backend.Address().size())).body, odd);
    // Both files of the archive are stored below the given folder, as a/x/1 and a/x/2. With the
    // single upload, that makes three assets, two of them under a/x.
    EXPECT_EQ(
        upload("batchUpload", "a", MakeArchive({{"x/1", "one"}, {"x/2", "two"}}))["uploadedAssets"].AsList().Count(),
        2u);
    EXPECT_EQ(Record("GET", "production/assets/list?type=DLC&gameId=g").AsList().Count(), 3u);
    EXPECT_EQ(Record("GET", "production/assets/list?type=DLC&gameId=g&path=a/x").AsList().Count(), 2u);
    EXPECT_EQ(Json::Parse(Administer("GET", "production/assets/search?type=DLC&gameId=g&path=l1").body)
                  .AsDictionary()["a/b/l1.json"]
                  .AsDictionary()["size"],
              Value(int64_t(5)));
}

TEST_F(AdministrationTest, ARequestInTheMiddleCanFail) {
    // Lets two matching requests pass and then fails one. The GET requests in between don't match
    // and so don't count. The failed request stores nothing, which leaves three records.
    backend.AddFault("POST /administration", Fault::Status(500), 1, 2);
    std::string statuses;
    for (int i = 0; i < 4; ++i) {
        Administer("GET", "production/actions");
        statuses += ToText(Administer("POST", "production/actions", "{'data':{'name':'a'}}").status) + " ";
    }
    EXPECT_EQ(statuses, "200 200 500 200 ");
    EXPECT_EQ(Record("GET", "production/actions").AsList().Count(), 3u);
}

// The seed's modifications and A/B tests are not released to players, and refer only to cohorts and actions that exist.
TEST_F(AdministrationTest, TheSeedIsForTrialsOnly) {
    backend.ReadSeed("content/backend");
    const auto ids = [&](const std::string &kind) {
        std::set<std::string> found;
        for (const Value &entry : Record("GET", "staging/" + kind).AsList())
            found.emplace(entry.AsDictionary()["id"].AsText());
        return found;
    };
    // Cohorts and actions are looked up in staging, while the records that refer to them are read
    // from production.
    const std::set<std::string> actions = ids("actions"), cohorts = ids("cohorts");
    for (const char *kind : {"modifications", "abtests"}) {
        const List records = Record("GET", std::string("production/") + kind).AsList();
        EXPECT_GE(records.Count(), 2u);
        for (const Value &entry : records) {
            const Dictionary record = entry.AsDictionary()["data"].AsDictionary();
            EXPECT_THAT(std::string(record["state"].AsText()), testing::AnyOf("Setup", "QA"));
            for (const Value &cohort : record["cohorts"].AsList())
                EXPECT_TRUE(cohorts.contains(std::string(cohort.AsText()))) << Text(cohort);
            // A record without actions of its own counts as having an empty list.
            for (const Value &action : record.Has("actions") ? record["actions"].AsList() : List())
                EXPECT_TRUE(actions.contains(std::string(action.AsText()))) << Text(action);
        }
    }
    // A deleted record doesn't come back at the next start.
    Administer("DELETE", "production/modifications/test-honey");
    // Reading the seed again stands for the next start. The deletion holds only for production, so
    // staging still has the record.
    backend.ReadSeed("content/backend");
    EXPECT_EQ(Record("GET", "production/modifications/test-honey"), Value(404));
    EXPECT_TRUE(Record("GET", "staging/modifications/test-honey").IsDictionary());
}

}
