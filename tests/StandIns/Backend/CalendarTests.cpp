/*
 * Checks how the backend turns calendar entries into user events, competitions and quests, and how
 * these change with the player's level, the clock and the live configuration. A test seeds
 * entries, moves the clock by days and then looks at the outcome: user events over the HTTP
 * interface under /gem/v2, competitions through "aOp" requests, quests in the live configuration's
 * tree. Time passes for a backend as a whole, so the days of successive Pass calls add up, and the
 * order of steps within a test matters. Wrong entries are expected to be reported as errors and
 * left out while the rest goes on.
 */
#include "StandIns/Backend/BackendFixture.h"

#include "Engine/LiveEvents/Pvp/PVPRecords.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/quest/recurrence/Recurrence.h"
#include "GemSdk/GemUserEvent.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"
#include "StandIns/Backend/LiveEvents/UserEvents.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// Seeds a calendar with one entry for each case that several tests share, and puts the player
// "pidme" at level 5. User events are asked for as the device "me", whose player that is. Compete
// and Ask go out as the fixture's device "phone" instead, so tests of competitions set that
// player's level themselves with "dsu".
class CalendarTest : public BackendTest {
protected:
    CalendarTest() {
        backend.ReadSeed(NewFolder({
            {"calendar/race.json",
             R"({'level': 5, 'start': 1, 'length': 2, 'repeat': 7, 'once': {'Crown': 'crowns.gold'}, 'userEvent': {
                'eventCategory': 'Pvp', 'scoring': {'types': ['wins', 'stars']}, 'pvp': {'groupSize': 4},
                'rewards': {'all': {'type': 'Final', 'atScores': {'minPosition': 1, 'maxPosition': 4},
                                    'items': {'Crown': 1, 'Coins': 5}},
                            'none': {'type': 'Final', 'atScores': {'minPosition': 5, 'maxPosition': 9}}}}})"},
            {"calendar/solo.json",
             R"({'length': 2, 'userEvent': {'eventCategory': 'Solo', 'scoring': {'types': ['wins']},
                'rewards': {'first': {'type': 'Progress', 'atScores': {'wins': 2}}}}})"},
            {"calendar/pieces.json", R"({'length': 2, 'userEvent': {'scoring': {'types': ['pieces']}}})"},
            {"calendar/hunt.json",
             R"({'isSample': true, 'length': 2, 'after': 9, 'userEvent': {'rewards': {'chest': {}}}})"},
            {"calendar/cup.json",
             R"({'level': 5, 'length': 2, 'repeat': 2, 'competition': {'className': 'Race', 'clientExpr': 'stats.won',
                'groupSize': 3, 'intermediateRewards': [{'score': 2, 'rewards': [{'type': 'Coins', 'amount': 5}]}],
                'finalRewards': [{'from': 0, 'to': 3, 'rewards': [{'type': 'Coins', 'amount': 50}]}]}})"},
            {"calendar/daily.json", R"({'level': 9, 'start': '12:00', 'length': '0:20', 'repeat': 1,
                'after': '1:00', 'quest': {'unlock': {'eval': 'lives > 0'}}, 'subquests': {'step': {}}})"},
            {"calendar/season.json", R"({'level': 5, 'until': 9, 'length': 2, 'repeat': 3, 'numbered': true,
                'quest': {'data': {'races': ['crowns-{n}'], 'nextId': 'season-{next}'}}})"},
            {"calendar/crowns.json", R"({'level': 5, 'until': 9, 'length': 2, 'repeat': 2,
                'competition': {'className': 'Race', 'clientExpr': 'pvp[\'{id}\'].crowns', 'groupSize': 3}})"},
            {"people.json", R"({'players': [{'id': 'a', 'name': 'Ada', 'account': '1'},
                {'id': 'b', 'name': 'Bo', 'account': '2'}, {'id': 'c', 'name': 'Cy', 'account': '3'}]})"},
        }));
        SetLevel(5);
    }

    void SetLevel(int32_t level) { backend.Steer<PlayerStates>()->StoreSocial("pidme", {{"unlockedLevel", level}}); }
    // A status other than 200 is reported without ending the test, so the body is parsed even
    // then. Tests that expect a refusal call Fetch instead.
    Dictionary Send(const char *method, const std::string &path, std::string_view body) {
        const Answer answer = Fetch(method, "/gem/v2/" + path, body);
        EXPECT_EQ(answer.status, 200) << answer.body;
        return Json::Parse(answer.body).AsDictionary();
    }
    // The events by id.
    Dictionary FetchEvents(const std::string &query = "includeConfig=true") {
        // Set works on a const Dictionary, so const doesn't protect its contents. Two occurrences
        // of one entry share an id and would show here as one, which is why tests that count
        // occurrences ask UserEvents.
        const Dictionary events;
        for (const Value &event :
             Send("POST", "devices/me/userEvents?" + query, "{'context': {}}")["userEvents"].AsList())
            events.Set(event.AsDictionary()["eventId"].AsText(), event);
        return events;
    }
    Dictionary Patch(const Dictionary &event, const std::string &body) {
        // The event must come from an earlier FetchEvents, since its UUID makes the path. What
        // comes back is the event as the backend now has it, which may differ from what the body
        // asked for.
        return Send("PATCH", "devices/me/userEvents/" + std::string(event["eventUUID"].AsText()), body)["userEvent"]
            .AsDictionary();
    }
    // `more` goes right behind the event's id and so must begin with a comma: ",'join':false" for
    // "cup-1" gives {'eventId':'cup-1','join':false}. The result lies two levels deep in the
    // answer, under "r" and again "r".
    Dictionary Compete(const std::string &name, const std::string &event, const std::string &more = "") {
        return Json::Parse(Post("aOp", "{'n':'pvp." + name + "','p':{'eventId':'" + event + "'" + more + "}}").body)
            .AsDictionary()["r"]
            .AsDictionary()["r"]
            .AsDictionary();
    }
    Dictionary Quests() {
        return backend.Steer<LiveConfiguration>()->Tree()["__gs"].AsDictionary()["quests"].AsDictionary();
    }
    void Pass(double days) { backend.Steer()->MoveClock(TimeSpan::FromDays(days)); }
    // Gives "id:State " for an event, with a space behind the last one too, so expected texts end
    // in a space. No events give an empty text.
    static std::string Told(const Dictionary &events) {
        std::string text;
        for (const auto &[id, event] : events)
            text += Format("{0}:{1} ", id, event.AsDictionary()["state"].AsText());
        return text;
    }
};

// At level 4 the race, which needs level 5, is missing, and the hunt is missing at both levels
// because it is a sample. The cup and the quests aren't user events and don't show here.
TEST_F(CalendarTest, APlayerGetsEachEventAtItsLevelAndOnceForEachOccurrence) {
    SetLevel(4);
    EXPECT_EQ(Told(FetchEvents()), "pieces:Ready solo:Ready ");
    SetLevel(5);
    Dictionary race = FetchEvents()["race"].AsDictionary();
    EXPECT_EQ(race["state"], Value("Upcoming"));
    EXPECT_EQ(Text(race["scores"]), "{'wins':0,'stars':0}");
    EXPECT_EQ(Text(race["rewards"].AsDictionary()["all"]), "{'awardedAt':null,'claimed':false,'claimedAt':null}");
    EXPECT_EQ(Convert<int64_t>(race["endsAt"]) - Convert<int64_t>(race["startsAt"]), 2 * 86'400'000);
    // Day 1: the race begins. It is the same event that was upcoming before, so its UUID must not
    // change.
    Pass(1);
    EXPECT_EQ(Told(FetchEvents("state=Ready&state=Rewarded")), "pieces:Ready race:Ready solo:Ready ");
    EXPECT_EQ(FetchEvents()["race"].AsDictionary()["eventUUID"], race["eventUUID"]);
    // Day 7.5: the first race ended on day 3 and the next begins on day 8 (1 + 7), so it is
    // upcoming. The player has been given four events by now: pieces, solo and two races.
    Pass(6.5);
    EXPECT_EQ(Told(FetchEvents()), "race:Upcoming ");
    EXPECT_EQ(backend.Steer<UserEvents>()->Of("me").Count(), 4);
    // Choosing names the entries that run, sample or not, so the upcoming race is gone from the
    // answer as well.
    backend.Steer<Calendar>()->Choose(std::vector<std::string>{"hunt"});
    EXPECT_EQ(Told(FetchEvents()), "hunt:Ready ");
}

TEST_F(CalendarTest, OnlyAPrizeThatMayWaitKeepsAnEventForLongerThanUsual) {
    backend.Steer<Calendar>()->Choose(std::vector<std::string>{"hunt"});
    const Dictionary hunt = FetchEvents()["hunt"].AsDictionary();
    // The hunt ended on day 2 but has "after" 9, so on day 5.5 it is still handed out.
    Pass(5.5);
    EXPECT_EQ(Told(FetchEvents()), "hunt:Ready ") << "the device may have won something without a connection";
    Patch(hunt, "{'state':'Rewarded'}");
    EXPECT_EQ(Told(FetchEvents()), "");
    // A prize that is awarded but not claimed brings the event back, although it was dropped as
    // "Rewarded" just before.
    Patch(hunt, "{'rewards':{'chest':{'awardedAt':1,'claimed':false}}}");
    // Day 25.5, then day 26.5: the limit lies between them, as the end on day 2 and 24 days of
    // waiting make day 26.
    Pass(20);
    EXPECT_EQ(Told(FetchEvents()), "hunt:Rewarded ") << "what is owed waits for 24 days";
    Pass(1);
    EXPECT_EQ(Told(FetchEvents()), "");
}

// The race's "once" ties the item Crown to the state's "crowns.gold". Owning the crown doesn't
// change the occurrence that the player already has. On day 7 the answer holds the next one, which
// begins on day 8, and there the crown is missing from the prize.
TEST_F(CalendarTest, WhatThePlayerHasIsNotOfferedAgainWithTheNextOccurrence) {
    const auto prize = [&] {
        const Dictionary definition = FetchEvents()["race"].AsDictionary()["event"].AsDictionary();
        return Text(definition["rewards"].AsDictionary()["all"].AsDictionary()["items"]);
    };
    EXPECT_EQ(prize(), "{'Crown':1,'Coins':5}");
    backend.Steer<PlayerStates>()->StoreSocial("pidme", {{"unlockedLevel", 5}, {"crowns", Dictionary{{"gold", 1}}}});
    EXPECT_EQ(prize(), "{'Crown':1,'Coins':5}");
    Pass(7);
    EXPECT_EQ(prize(), "{'Coins':5}");
}

// Settings are fixed when an occurrence begins, not when the player first sees it. The race is
// seen as upcoming without settings, takes prize 1 on day 1, keeps it in spite of the later
// change, and the occurrence of day 8 takes prize 2.
TEST_F(CalendarTest, AnEventBeginsWithTheSettingsThatTheLiveConfigurationHasThen) {
    const auto settings = [&] {
        return Text(ValueAt(FetchEvents()["race"].AsDictionary()["event"].AsDictionary(), "data"));
    };
    const auto change = [&](int32_t prize) {
        backend.Steer<LiveConfiguration>()->Change("userEvents.race.prize", prize);
    };
    EXPECT_EQ(settings(), "null");
    change(1);
    Pass(1);
    EXPECT_EQ(settings(), "{'prize':1}");
    change(2);
    EXPECT_EQ(settings(), "{'prize':1}");
    Pass(7);
    EXPECT_EQ(settings(), "{'prize':2}");
}

TEST_F(CalendarTest, OneChangedSettingLeavesThoseBesideIt) {
    backend.ReadSeed(NewFolder({{"calendar/tasks.json", R"({'length': 2, 'userEvent': {'data': {
        'buckets': {'calm': {'coins': 50, 'steps': [1, 2]}, 'busy': {}}}}})"}}));
    // The path reaches down to a single value. The list beside it and the empty "busy" must
    // survive, so the change is merged into the entry's data and doesn't replace a whole branch.
    backend.Steer<LiveConfiguration>()->Change("userEvents.tasks.buckets.calm.coins", 55);
    EXPECT_EQ(Text(FetchEvents()["tasks"].AsDictionary()["event"].AsDictionary()["data"]),
              "{'buckets':{'calm':{'coins':55,'steps':[1,2]},'busy':{}}}");
}

// For each value in the tree, calls `check` with its path and a copy of the tree that has `other` in its place. Leaves
// out the values within "data".
static void ForEachReplaced(const Value &tree, const Value &other,
                            const std::function<void(const std::string &path, const Value &changed)> &check) {
    // `whole` builds a complete tree from a replacement for `part`, and each step down wraps it
    // once more. For {'a':[1,2]} and 5 the calls are ".a" with {'a':5}, then ".a.*" with
    // {'a':[5,2]} and with {'a':[1,5]}. The lambda gets itself as `self` because it can't name
    // itself.
    const auto walk = [&](const auto &self, const Value &part, const std::string &path,
                          const std::function<Value(const Value &)> &whole) -> void {
        // The root has an empty path and isn't replaced itself.
        if (!path.empty())
            check(path, whole(other));
        // This comes after the check, so "data" as a whole is still replaced once.
        if (path.ends_with(".data"))
            return;
        // Keys in these tables are names that an entry picks for itself. They become "*" in the
        // path, so rewards.all.type and rewards.first.type count as the same place and the caller
        // can skip the second. For the root, rfind finds nothing, and npos + 1 wraps to 0, which
        // is a valid start.
        constexpr std::string_view tables[] = {"subquests", "vars", "completion", "rewards", "atScores", "items"};
        const bool isTable = std::ranges::count(tables, path.substr(path.rfind('.') + 1)) > 0;
        if (part.IsDictionary())
            for (const auto &[key, member] : part.AsDictionary())
                self(self, member, path + "." + (isTable ? "*" : std::string(key)), [&](const Value &changed) {
                    // Works on a clone, because Set on the part itself would change the tree that
                    // is still being walked.
                    const Dictionary copy = part.Clone().AsDictionary();
                    copy.Set(key, changed);
                    return whole(copy);
                });
        else if (part.IsList())
            for (size_t i = 0; i < part.AsList().Count(); ++i)
                self(self, part.AsList()[i], path + ".*", [&](const Value &changed) {
                    const List copy = part.Clone().AsList();
                    copy[i] = changed;
                    return whole(copy);
                });
    };
    walk(walk, tree, "", [](const Value &changed) { return changed; });
}

// Puts a wrong value in the place of each different part of the real calendar entries and seeds
// the results together with one sound entry of each kind. The sound ones must still arrive, and
// what is left of the wrong ones must be readable by the game's own classes.
TEST_F(CalendarTest, AWrongValueCostsPlayersNoOtherEvent) {
    FileSet files{
        {"calendar/soundEvent.json", "{'length': 2, 'userEvent': {'scoring': {'types': ['wins']}}}"},
        {"calendar/soundRace.json", "{'length': 2, 'competition': {'className': 'Race', 'clientExpr': 'stats.won'}}"},
        {"calendar/soundQuest.json", "{'length': 2, 'quest': {'completion': {'a': {'eval': 'lives', 'target': 1}}}}"},
        {"calendar/soundBoard.json", "{'length': 2, 'leaderboard': {}}"}};
    std::set<std::string> tried;
    // The path is relative, so the test must run in the folder that holds "content". Subfolders
    // aren't visited.
    for (const auto &entry : std::filesystem::directory_iterator("content/backend/calendar")) {
        if (entry.path().extension() != ".json")
            continue;
        // A number, a text, a text that reads as a number, an empty list and null, so that a wrong
        // type, a convertible value and a missing one are covered.
        for (const Value &other : {Value(5), Value("x"), Value("7"), Value(List()), Value()})
            ForEachReplaced(Json::Parse(ReadFile(entry.path())), other,
                            [&](const std::string &path, const Value &tree) {
                                // Path and value together name a case. `tried` lasts across the
                                // entries, so a case that an earlier entry has covered isn't
                                // written again.
                                const std::string name = path + " " + Text(other);
                                const Dictionary wrong = tree.AsDictionary();
                                // Removes keys that may delay the event or keep it from some players. The one in `path`
                                // stays: its value is under test.
                                for (const std::string_view key : {"start", "level", "until", "isSample"})
                                    if (!path.starts_with("." + std::string(key)))
                                        wrong.Remove(key);
                                // The set has just grown by one, so its size gives the file a
                                // number that no other file has.
                                if (tried.insert(name).second)
                                    files["calendar/wrong" + ToText(tried.size()) + ".json"] = Json::Stringify(wrong);
                            });
    }
    backend.ReadSeed(NewFolder(files));

    EXPECT_EQ(Ask("nop"), "{'s':true}");
    const Dictionary events = FetchEvents();
    EXPECT_TRUE(events.Has("soundEvent"));
    for (const auto &[id, event] : events) {
        // Reads the event with the class that the game uses, since an exception there is what a
        // wrong value would cost the player.
        Kelvane::GemSdk::GemUserEvent read;
        EXPECT_NO_THROW(Kelvane::CommonSdk::PopulateFromTree(event, read)) << Text(event);
    }
    // Competitions go by the number of their occurrence, hence "soundRace-1", while a quest that
    // isn't numbered keeps its plain name.
    const Dictionary races = Compete("getEvents", "")["events"].AsDictionary();
    EXPECT_TRUE(races.Has("soundRace-1"));
    for (const auto &[id, race] : races)
        EXPECT_NO_THROW(Norvex::PVPEvent().FromObject(race)) << Text(race);
    const Dictionary quests = Quests();
    EXPECT_TRUE(quests.Has("soundQuest"));
    for (const auto &[id, quest] : quests) {
        const Dictionary definition = quest.AsDictionary(), variables = ValueAt(definition, "vars").AsDictionary();
        EXPECT_NO_THROW(gs::quest::RecurrencePattern(ValueAt(definition, "recurrence").AsDictionary())) << Text(quest);
        // A quest may have no "vars"; an empty dictionary stands in then.
        for (const auto &[name, variable] : variables ? variables : Dictionary())
            EXPECT_NO_THROW(gs::expr::EngineParser().parse(Data::Get<std::string>(variable, "value"))) << Text(quest);
    }
    EXPECT_EQ(Fetch("GET", "/leaderboards/v1/client/leaderboards").status, 401) << "it knows nobody yet";
    // Errors may name the wrong entries alone. One about a sound entry, or from another part of
    // the backend, fails here.
    EXPECT_THAT(TakeErrors(), testing::Each(testing::StartsWith("backend/calendar/wrong")));
}

TEST_F(CalendarTest, AWrongSettingIsLeftOutAndTheEventGoesOnWithItsOwn) {
    // The fixture's backend calls whatever `settingsCheck` holds at the time, so this must be set
    // before the seed is read.
    settingsCheck = [](std::string_view className, const Dictionary &settings) {
        std::vector<Kelvane::CommonSdk::SettingSlip> slips;
        // Settings without "wins" count as 3 and pass.
        if (className == "Card" && Lenient<int32_t>(settings, "wins").value_or(3) > 9)
            slips.push_back({{"wins"}, "too many"});
        if (className == "Card" && ValueAt(settings, "title").IsNull())
            slips.push_back({{}, "there is no title"});
        // The slip about "color" is made at each check, with its last field true. It appears in
        // none of the expected errors, and the color itself stays in the data.
        slips.push_back({{"color"}, "unknown", true});
        return slips;
    };
    backend.ReadSeed(NewFolder({
        {"calendar/card.json",
         R"({'length': 2, 'userEvent': {'data': {'className': 'Card', 'title': 'a', 'wins': 3, 'color': 1,
            'prizes': {'first': [5], 'isRare': true}}}})"},
        {"calendar/wild.json", "{'length': 2, 'quest': {'className': 'Card', 'data': {'title': 'a',\n'wins': 30}}}"},
        {"calendar/bare.json", "{'length': 2, 'userEvent': {'data': {'className': 'Card'}}}"},
    }));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("backend/calendar/bare.json:1: there is no title",
                                                   "backend/calendar/wild.json:2: wins: too many"));
    EXPECT_EQ(Text(Quests()["wild"].AsDictionary()["data"]), "{'title':'a'}");

    const auto data = [&] { return Text(FetchEvents()["card"].AsDictionary()["event"].AsDictionary()["data"]); };
    // Of this change, "wins" fails the check and "first" has the wrong type, so the entry's 3 and
    // [5] stay. The rest is taken: the text 'false' in place of a boolean, the new "second" and
    // the null color.
    backend.Steer<LiveConfiguration>()->Change(
        "userEvents.card",
        Tree("{'wins': 10, 'prizes': {'first': 55, 'isRare': 'false', 'second': 6}, 'color': null}"));
    EXPECT_EQ(data(), "{'className':'Card','title':'a','wins':3,'color':null,"
                      "'prizes':{'first':[5],'isRare':'false','second':6}}");
    // Asks once more to show that the same slips aren't reported a second time.
    data();
    EXPECT_THAT(
        TakeErrors(),
        testing::ElementsAre("The live configuration's userEvents.card.prizes.first: expected a list, found a number",
                             "The live configuration's userEvents.card.wins: too many"));
    // The slip for a missing title has an empty path and so concerns the settings as a whole. The
    // change is dropped entirely, and even its harmless "wins" doesn't get through.
    backend.Steer<LiveConfiguration>()->Change("userEvents.ticket", Tree("{'wins': 5, 'title': null}"));
    backend.ReadSeed(NewFolder(
        {{"calendar/ticket.json", "{'length': 2, 'userEvent': {'data': {'className': 'Card', 'title': 'a'}}}"}}));
    EXPECT_EQ(Text(FetchEvents()["ticket"].AsDictionary()["event"].AsDictionary()["data"]),
              "{'className':'Card','title':'a'}");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("The live configuration's userEvents.ticket: there is no title"));
}

TEST_F(CalendarTest, AnOfflineEventIsAsTheDeviceSaysButNeverReadyAgain) {
    const Dictionary event = FetchEvents()["pieces"].AsDictionary();
    // The state, scores, data and time of the device are taken. "pvp" and "endsAt" aren't the
    // device's to change and stay as they were.
    const Dictionary begun = Patch(event, "{'state':'InProgress','scores':{'pieces':7},'data':{'a':{'b':1}},"
                                          "'updatedAt':5,'event':null,'pvp':{'x':1},'endsAt':null}");
    EXPECT_EQ(Text(begun["updatedAt"]), "5");
    EXPECT_EQ(begun["endsAt"], event["endsAt"]);
    EXPECT_TRUE(begun["pvp"].IsNull());
    // The state can't go back to Ready. New data replaces the old data whole, {'a':...} by
    // {'c':2}, while the scores, which this body doesn't mention, remain.
    const Dictionary later = Patch(event, "{'state':'Ready','data':{'c':2},'updatedAt':6}");
    EXPECT_EQ(later["state"], Value("InProgress"));
    EXPECT_EQ(Text(later["scores"]) + Text(later["data"]), "{'pieces':7}{'c':2}");
    // On day 3 the event is over, yet it stays InProgress until the device itself reports the end.
    Pass(3);
    EXPECT_EQ(FetchEvents()["pieces"].AsDictionary()["state"], Value("InProgress"));
    EXPECT_EQ(Patch(event, "{'state':'Completed','updatedAt':7}")["state"], Value("Completed"));
}

TEST_F(CalendarTest, ASoloEventIsPaidAndEndedByTheBackend) {
    const Dictionary event = FetchEvents()["solo"].AsDictionary();
    const auto rewardIn = [](const Dictionary &of) { return of["rewards"].AsDictionary()["first"].AsDictionary(); };
    // One win is short of the two that the prize needs, so the device's claim is ignored.
    EXPECT_EQ(rewardIn(Patch(event, "{'state':'InProgress','scores':{'wins':1},"
                                    "'rewards':{'first':{'awardedAt':1,'claimed':true}}}"))["claimed"],
              Value(false));
    // The second win makes the backend award the prize. From then on a claim is accepted, and it
    // can't be taken back by a later request.
    EXPECT_FALSE(rewardIn(Patch(event, "{'scores':{'wins':2}}"))["awardedAt"].IsNull());
    Patch(event, "{'rewards':{'first':{'awardedAt':1,'claimed':true}}}");
    EXPECT_EQ(rewardIn(Patch(event, "{'rewards':{'first':{'awardedAt':null,'claimed':false}}}"))["claimed"],
              Value(true));
    // The end is reached on day 2. The late request still gets status 200, but it neither reopens
    // the event nor raises its wins from 2 to 9.
    Pass(2);
    EXPECT_EQ(Patch(event, "{'state':'InProgress','scores':{'wins':9}}")["state"], Value("Completed"));
    EXPECT_EQ(Text(FetchEvents()["solo"].AsDictionary()["scores"]), "{'wins':2}");
}

TEST_F(CalendarTest, ACompetitorGetsRivalsAndHisPrizeWithTheFirstAnswerAfterTheEnd) {
    Pass(1);
    const Dictionary event = FetchEvents()["race"].AsDictionary();
    const auto groupIn = [](const Dictionary &of) {
        const Dictionary pvp = of["pvp"].AsDictionary();
        return pvp["groups"].AsDictionary()[pvp["groupId"].AsText()].AsDictionary()["users"].AsDictionary();
    };
    // Starting the event brings the group into being: the player and three rivals, as "groupSize"
    // is 4.
    const Dictionary begun = groupIn(Patch(event, "{'state':'InProgress'}"));
    EXPECT_EQ(begun.Count(), 4);
    Pass(1);
    const Dictionary later = groupIn(FetchEvents()["race"].AsDictionary());
    int32_t sum = 0;
    // The player has sent no scores so far, so wins above zero in the sum can come from the rivals
    // alone. Nobody's wins may fall.
    for (const auto &[id, user] : begun) {
        const auto winsOf = [&](const Dictionary &group) {
            return Convert<int32_t>(group[id].AsDictionary()["scores"].AsDictionary()["wins"]);
        };
        EXPECT_GE(winsOf(later), winsOf(begun));
        sum += winsOf(later);
    }
    EXPECT_GT(sum, 0);

    // The group is addressed by the UUID of the player's own event. The scores of the three rivals
    // are set by hand, because their own progress would make the final position uncertain.
    const std::string group = "admin/events/race/groups/" + std::string(event["eventUUID"].AsText());
    Send("PATCH", group + "/users/a", "{'scores':{'wins':900}}");
    Send("PATCH", group + "/users/b", "{'scores':{'wins':600}}");
    Send("PATCH", group + "/users/c", "{'scores':{'wins':500}}");
    EXPECT_EQ(Send("POST", group + "/addFakeUser", "{'scores':{'wins':0}}")["users"].AsDictionary().Count(), 5);
    // The player has 600 wins like the rival "b", behind the 900 of "a". The final position 2
    // shows that the tie goes to the player, who also has a star.
    Patch(event, "{'scores':{'wins':600,'stars':1}}");
    // Day 3.5, half a day after the race's end on day 3.
    Pass(1.5);
    // The device can't end the event before it has been told of its prize, so the backend answers "Completed".
    const Dictionary ended = Patch(event, "{'userEvent':{'state':'Rewarded'}}");
    EXPECT_EQ(ended["state"], Value("Completed"));
    EXPECT_EQ(Text(ended["pvp"].AsDictionary()["finalPosition"]), "2");
    const Dictionary rewards = ended["rewards"].AsDictionary();
    // Position 2 lies within 1 to 4, the range of "all", and outside 5 to 9, the range of "none".
    EXPECT_FALSE(rewards["all"].AsDictionary()["awardedAt"].IsNull());
    EXPECT_TRUE(rewards["none"].AsDictionary()["awardedAt"].IsNull());
    EXPECT_EQ(Patch(event, "{'state':'Rewarded','rewards':{'all':{'awardedAt':1,'claimed':true}}}")["state"],
              Value("Rewarded"));
}

TEST_F(CalendarTest, ToolsPutAndDeleteAndAKeyAsksForSignatures) {
    const Dictionary event = FetchEvents()["solo"].AsDictionary();
    const std::string uuid(event["eventUUID"].AsText()), path = "admin/devices/me/userEvents/" + uuid;
    EXPECT_EQ(Send("PUT", path, "{'userEvent':{'state':'Rewarded'}}")["state"], Value("Rewarded"));
    // Asks for two users but gets one event: "you" has none under this UUID and is left out
    // without an error.
    EXPECT_EQ(Send("POST", "userEvents/" + uuid, "{'userIds':['me','you']}")["userEvents"].AsDictionary().Count(), 1);
    EXPECT_EQ(Text(Send("DELETE", path, "")), "{'success':true}");
    // Deleting what is gone already isn't an error for a tool; the answer merely says that nothing
    // was deleted. The device's own requests for the event get 404.
    EXPECT_EQ(Text(Send("DELETE", path, "")), "{'success':false}");
    EXPECT_EQ(Fetch("GET", "/gem/v2/devices/me/userEvents/" + uuid).status, 404);
    EXPECT_EQ(Fetch("PATCH", "/gem/v2/devices/me/userEvents/" + uuid, "{}").status, 404);

    // With a key set, a request without a signature gets 401. The signed one below gets 404, which
    // shows that its signature was accepted and the search for the event u1 was reached.
    backend.Steer<UserEvents>()->SetKey("a2V5");
    EXPECT_EQ(Fetch("GET", "/gem/v2/devices/p1/userEvents/u1").status, 401);
    const WebHeaders headers{{"X-Authorization-Timestamp", "1700000000000"},
                             {"Authorization", "BD6E4C1C432E682139E40BA4B3632BB752763B54A3BAD9A2D0FC251D2313CC18"}};
    EXPECT_EQ(
        Fetch("PATCH", "/gem/v2/devices/p1/userEvents/u1?includeConfig=true", "{'state':'InProgress'}", headers).status,
        404);
}

TEST_F(CalendarTest, EachOccurrenceHasNumbersOfItsOwn) {
    backend.ReadSeed(NewFolder({
        {"calendar/draw.json", R"({'start': 1, 'length': 2, 'repeat': 7, 'userEvent': {'data': {'seed': '{drawn}'}}})"},
        {"calendar/words.json", R"({'start': 1, 'length': 2, 'repeat': 7,
            'quest': {'data': {'seed': '{drawn}', 'bonuses': [{'at': '{start+1.00:30}'}, {'at': '{start}'}]}}})"},
    }));
    const int64_t firstDay = backend.Steer()->FirstStart().AddDays(1).UnixSeconds();
    const auto data = [](const Value &definition) { return definition.AsDictionary()["data"].AsDictionary(); };
    const auto seed = [&] { return data(FetchEvents()["draw"].AsDictionary()["event"])["seed"]; };
    const auto bonuses = [&] { return Text(data(Quests()["words"])["bonuses"]); };
    // Expects {start+1.00:30} to add one day and thirty minutes, 86'400 + 1'800 = 88'200 seconds.
    // The numbers stand without quotes, as a text that is nothing but a placeholder becomes a
    // number. The doubled braces are literal ones for Format.
    const auto at = [&](int64_t start) { return Format("[{{'at':{0}}},{{'at':{1}}}]", start + 88'200, start); };
    const Value first = seed();
    EXPECT_EQ(bonuses(), at(firstDay));
    // Day 2 lies within the first occurrence (days 1 to 3), so the drawn number and the times must
    // hold still.
    Pass(2);
    EXPECT_EQ(seed(), first) << "all of it";
    EXPECT_EQ(bonuses(), at(firstDay));
    // Day 4: the first occurrence is over, and the quest already has the times of the one that
    // begins on day 8.
    Pass(2);
    EXPECT_EQ(bonuses(), at(firstDay + 7 * 86'400)) << "those of the next one are known in time";
    // Day 8: the second occurrence begins and has a number of its own.
    Pass(4);
    EXPECT_NE(seed(), first);
    EXPECT_GT(Convert<int32_t>(first), 0);
}

TEST_F(CalendarTest, ACompetitionCountsFromTheJoiningAndPaysOnce) {
    const auto ask = [&](const std::string &name, const std::string &more = "") {
        return Compete(name, "cup-1", more);
    };
    const auto errorOf = [](const Dictionary &answer) { return Convert<int32_t>(answer["error"]); };
    // The player is below the cup's level 5, which gives error 13. Once at the level but not yet
    // in a group, a score gives error 10.
    EXPECT_EQ(errorOf(ask("getGroup")), 13);
    Ask("dsu", "{'u':{'unlockedLevel':5,'stats':{'won':40}}}");
    EXPECT_EQ(errorOf(ask("updateScore")), 10);
    // With "join" false the player can look without joining, and the group is empty. The next call
    // joins and fills it up to three.
    EXPECT_EQ(ask("getGroup", ",'join':false")["group"].AsDictionary().Count(), 0);
    EXPECT_EQ(ask("getGroup")["group"].AsDictionary()["users"].AsDictionary().Count(), 3);
    // Scores count from the 40 wins at the joining. 41 is a score of 1, 42 is a score of 2 and
    // earns the intermediate reward, and 43 doesn't earn it again.
    EXPECT_EQ(ask("updateScore", ",'clientScore':41")["rewards"].AsList().Count(), 0);
    EXPECT_EQ(ask("updateScore", ",'clientScore':42")["rewards"].AsList().Count(), 1);
    EXPECT_EQ(ask("updateScore", ",'clientScore':43")["rewards"].AsList().Count(), 0);
    // This device doesn't know of the wins on other devices yet, so its lower score is ignored.
    EXPECT_THAT(Json::Stringify(ask("updateScore", ",'clientScore':40")["group"]),
                testing::HasSubstr(R"("currentVal":43)"));
    // The final reward can't be claimed while the competition runs. After its end a score is
    // refused, and so is acknowledging a reward that hasn't been claimed.
    EXPECT_EQ(errorOf(ask("claimReward")), 1);
    Pass(2);
    EXPECT_EQ(errorOf(ask("updateScore")), 2);
    EXPECT_EQ(errorOf(ask("ackReward")), 11);
    // With "ack" false, claiming and acknowledging are two steps, and "ackedAt" is 0 in between.
    // Repeating the acknowledgement keeps the first time, so a device may safely send it again.
    const Dictionary claimed = ask("claimReward", ",'ack':false");
    EXPECT_EQ(Convert<int64_t>(claimed["ackedAt"]), 0);
    EXPECT_EQ(claimed["reward"].AsDictionary()["rewards"].AsList().Count(), 1);
    const Dictionary acknowledged = ask("ackReward");
    EXPECT_GT(Convert<int64_t>(acknowledged["ackedAt"]), 0);
    EXPECT_EQ(ask("ackReward")["ackedAt"], acknowledged["ackedAt"]);
    EXPECT_EQ(ask("getGroup")["ackedAt"], acknowledged["ackedAt"]);
    // On day 2 the first cup is over but still known and the second begins. The fourth, due on day
    // 6, is too far ahead to be listed.
    const Dictionary events = ask("getEvents")["events"].AsDictionary();
    EXPECT_TRUE(events.Has("cup-1") && events.Has("cup-2") && !events.Has("cup-4"));
}

TEST_F(CalendarTest, ACompetitionIsKnownForLongToThoseWhoArePaidThere) {
    backend.ReadSeed(NewFolder({{"calendar/cup.json", R"({'length': 1, 'repeat': 20, 'after': 9,
        'competition': {'className': 'Race', 'clientExpr': 'stats.won', 'groupSize': 2}})"}}));
    const auto isKnown = [&] { return Compete("getEvents", "")["events"].AsDictionary().Has("cup-1"); };
    Ask("dsu", "{'u':{'unlockedLevel':5}}");
    Pass(0.5);
    Compete("getGroup", "cup-1");
    // Day 9.5: the cup ended on day 1 and has "after" 9, so it is known until day 10. Claiming
    // doesn't shorten this, and on day 11 it is gone.
    Pass(9);
    EXPECT_TRUE(isKnown());
    Compete("claimReward", "cup-1");
    EXPECT_TRUE(isKnown()) << "the game may still be showing how it has ended";
    Pass(1.5);
    EXPECT_FALSE(isKnown());
}

TEST_F(CalendarTest, ACounterOfOneOccurrenceCountsFromZeroAndRivalsAreKnownLikePlayers) {
    Ask("dsu", "{'u':{'unlockedLevel':8,'pvp':{'crowns-1':{'crowns':3}}}}");
    // "{id}" in the entry's expression has become the id of the occurrence, so the counter belongs
    // to "crowns-1" alone.
    EXPECT_EQ(Compete("getEvents", "")["events"].AsDictionary()["crowns-1"].AsDictionary()["clientExpr"],
              Value("pvp[\"crowns-1\"].crowns"));
    int rivals = 0;
    for (const auto &[id, each] : Compete("getGroup", "crowns-1")["group"].AsDictionary()["users"].AsDictionary()) {
        const Dictionary user = each.AsDictionary(), display = user["display"].AsDictionary();
        // The ids of rivals begin with "pid" here; the remaining user is the player. His 3 crowns
        // from before the joining count in full, with 0 as the initial value, unlike the wins of
        // the cup, which start from their value at the joining.
        if (id.starts_with("pid"))
            rivals += !display["name"].IsNull() && !display["image"].IsNull();
        else
            EXPECT_EQ(Text(user["initialVal"]) + Text(user["currentVal"]), "03");
    }
    EXPECT_EQ(rivals, 2);
}

TEST_F(CalendarTest, WhoHasPassedTheLastLevelOnlyPlaysWhatHeHasBegun) {
    Ask("dsu", "{'u':{'unlockedLevel':8}}");
    Compete("getGroup", "crowns-1");
    // Level 9 is the entry's "until", the first level that is too high. The competition joined at
    // level 8 stays open to the player and takes scores, but the next is neither listed nor can it
    // be joined.
    Ask("dsu", "{'u':{'unlockedLevel':9}}");
    const Dictionary events = Compete("getEvents", "")["events"].AsDictionary();
    EXPECT_TRUE(events.Has("crowns-1") && !events.Has("crowns-2"));
    EXPECT_EQ(Compete("updateScore", "crowns-1", ",'clientScore':4")["eventId"], Value("crowns-1"));
    Pass(2);
    EXPECT_EQ(Text(Compete("getGroup", "crowns-2")["error"]), "13");
    EXPECT_EQ(Quests()["season-1"].AsDictionary()["unlock"].AsDictionary()["eval"],
              Value("unlockedLevel >= 5 && unlockedLevel < 9"));

    // The same rule for user events, with "until" 6 and an occurrence each day.
    backend.ReadSeed(NewFolder({{"calendar/tasks.json", "{'until': 6, 'length': 1, 'repeat': 1, 'userEvent': {}}"}}));
    EXPECT_EQ(Told(FetchEvents()), "tasks:Ready ");
    SetLevel(6);
    EXPECT_EQ(Told(FetchEvents()), "tasks:Ready ");
    Pass(1);
    // Called for its effect: fetching is what would hand out the next day's occurrence, and the
    // count shows that it hasn't.
    FetchEvents();
    EXPECT_EQ(backend.Steer<UserEvents>()->Of("me").Count(), 1);
}

TEST_F(CalendarTest, AChangedCalendarTakesNoEventFromAPlayerAndGivesNoneTwiceAtOnce) {
    // The entry's start moves while the clock goes on by 0.9 days a round. On day 0.9 the new
    // dates, days 1 to 3, overlap the event that the player holds for days 0 to 2, so no second
    // one is given. On day 1.8 the dates are days 2 to 4, which don't overlap, and the player gets
    // another.
    const std::pair<int, size_t> startsAndEvents[] = {{0, 1}, {1, 1}, {2, 2}};
    for (const auto &[start, count] : startsAndEvents) {
        backend.ReadSeed(
            NewFolder({{"calendar/pieces.json", "{'length': 2, 'userEvent': {}, 'start': " + ToText(start) + "}"}}));
        FetchEvents();
        EXPECT_EQ(backend.Steer<UserEvents>()->Of("me").Count(), count) << start;
        Pass(0.9);
    }
}

TEST_F(CalendarTest, ANumberedQuestIsAnotherEachTime) {
    EXPECT_FALSE(Quests().Has("season") || Quests().Has("season-2"));
    // Day 2.5: the first season ended on day 2 but is still there, and the second is listed ahead
    // of its start on day 3.
    Pass(2.5);
    EXPECT_TRUE(Quests().Has("season-1"));
    const Dictionary second = Quests()["season-2"].AsDictionary();
    // "{n}" has become this occurrence's number and "{next}" the one after it.
    EXPECT_EQ(Text(second["data"]), "{'races':['crowns-2'],'nextId':'season-3'}");
    const Dictionary recurrence = second["recurrence"].AsDictionary();
    // A numbered quest covers a single occurrence, so its recurrence has a count of 1 and there is
    // nothing to reset.
    EXPECT_EQ(Text(recurrence["count"]), "1");
    EXPECT_EQ(DateTime::Parse(recurrence["start"].AsText()).UnixSeconds(),
              backend.Steer()->FirstStart().AddDays(3).UnixSeconds());
    EXPECT_FALSE(second.Has("resettable"));
}

TEST_F(CalendarTest, AQuestGetsItsLevelAndItsTimes) {
    const Dictionary quests = Quests();
    const Dictionary quest = quests["daily"].AsDictionary(), step = quests["step"].AsDictionary();
    // The parentheses keep the entry's own condition whole when the level is added, even if it
    // should contain "||".
    EXPECT_EQ(quest["unlock"].AsDictionary()["eval"], Value("(lives > 0) && unlockedLevel >= 9"));
    const Dictionary recurrence = quest["recurrence"].AsDictionary();
    // Units differ: a length of '0:20' is 1200 seconds, as text, while an "after" of '1:00' is
    // 3'600'000 milliseconds, as a number.
    EXPECT_EQ(recurrence["duration"], Value("1200"));
    EXPECT_EQ(DateTime::Parse(recurrence["start"].AsText()).UnixSeconds(),
              backend.Steer()->FirstStart().AddHours(12).UnixSeconds());
    // The entry's table of steps becomes a list of names in the main quest. The steps become
    // quests of their own that point back to it and share its recurrence.
    EXPECT_EQ(Text(quest["subquests"]) + Text(step["mainQuest"]), "['step']'daily'");
    EXPECT_EQ(step["recurrence"], quest["recurrence"]);
    EXPECT_EQ(quest["resettableAfter"], Value(int64_t(3'600'000)));
}

TEST_F(CalendarTest, ADailyStepComesOnEachDayOfEachOccurrenceAndCountsThem) {
    backend.ReadSeed(NewFolder({{"calendar/words.json", R"({'start': '2.12:00', 'length': 3, 'repeat': 28, 'quest': {},
        'subquests': {'word': {'daily': true}}})"}}));
    const Dictionary word = Quests()["word"].AsDictionary();
    const gs::quest::RecurrencePattern pattern(word["recurrence"].AsDictionary());
    const DateTime start = backend.Steer()->FirstStart().AddDays(2.5);
    // The end lies 57.5 days after the start. Occurrences begin on days 0, 28 and 56 and have a
    // daily step on three days each, which makes 3 + 3 + 2 = 8 steps by then.
    const auto [dates, count] = gs::quest::Recurrence::Evaluate(pattern, "UTC", start.AddDays(57.5));
    std::vector<double> days;
    for (const DateTime &date : dates)
        days.push_back(std::round((date.ToUtc() - start).TotalDays()));
    // Compares the first seven dates alone. If there were fewer, the zeros that resize adds would
    // fail the match.
    days.resize(7);
    EXPECT_THAT(days, testing::ElementsAre(0, 1, 2, 28, 29, 30, 56));
    EXPECT_EQ(count, 8);
    // The step expires a day after it begins, 86'400'000 milliseconds, not with the whole
    // occurrence.
    EXPECT_EQ(word["vars"].AsDictionary()["expiresAt"].AsDictionary()["value"], Value("recurrenceStart + 86400000"));
    EXPECT_TRUE(word["resettable"].Get<bool>() && !word.Has("daily"));
}

TEST_F(CalendarTest, AWrongEntryIsNamedAndLeftOut) {
    // Most entries have one mistake, and the line breaks in b and e move theirs to the line that
    // the error must name. In h and i, 4'000'000 days are more than 10'900 years and lead past
    // year 9999.
    backend.ReadSeed(NewFolder({
        {"calendar/a.json", "{'userEvent': {}}"},
        {"calendar/b.json", "{\n'lenght': 2, 'userEvent': {}}"},
        {"calendar/c.json", "{'length': 2}"},
        {"calendar/d.json", "{'length': 2, 'repeat': 1, 'quest': {}}"},
        {"calendar/e.json", "{'length': 2,\n\n'quest' {}}"},
        {"calendar/f.json", "{'level': 5, 'until': 5, 'quest': {}}"},
        {"calendar/g.json", "{'length': 3, 'repeat': 10, 'quest': {}, 'subquests': {'step': {'daily': true}}}"},
        {"calendar/h.json", "{'length': 4000000, 'quest': {}}"},
        {"calendar/i.json", "{'length': 2, 'numbered': true, 'after': 4000000, 'quest': {}}"},
        {"calendar/fine.json", "{'length': 2, 'levl': 5, 'userEvent': {}}"},
    }));
    EXPECT_THAT(TakeErrors(),
                testing::ElementsAre("backend/calendar/a.json:1: It needs \"length\"",
                                     "backend/calendar/b.json:2: There is no key \"lenght\"; did you mean \"length\"?",
                                     "backend/calendar/c.json:1: It has no definition",
                                     "backend/calendar/d.json:1: It is repeated before it is over",
                                     "backend/calendar/e.json:3: Expected a colon behind the name",
                                     "backend/calendar/f.json:1: \"until\" must be above \"level\"",
                                     "backend/calendar/fine.json:1: There is no key \"levl\"; did you mean \"level\"?",
                                     "backend/calendar/g.json:1: With a daily step it lasts whole days, "
                                     "at most seven, and is repeated after whole weeks",
                                     "backend/calendar/h.json:1: A date lies outside the years 1 to 9999",
                                     "backend/calendar/i.json:1: A date lies outside the years 1 to 9999"));
    EXPECT_EQ(Ask("nop"), "{'s':true}");
    // The misspelled "levl" in fine.json is reported, but the entry is complete without it and
    // stays. In b the misspelling costs the entry its length, so it is left out.
    EXPECT_THAT(backend.Steer<Calendar>()->AllEntries(),
                testing::ElementsAre(testing::Field(&Calendar::Entry::name, "fine")));
}

TEST_F(CalendarTest, ACopyTakesNoStepsFromTheEventThatHasTheirName) {
    const auto entry = [](const char *step) {
        return Format("{{'length': 2, 'quest': {{}}, 'subquests': {{'{0}': {{}}}}}}", step);
    };
    // Order alone doesn't decide who owns a step: "autumn" comes before "winter" and still loses
    // "winter1", as does the entry that bears that very name. For "any", which resembles neither
    // name, the earlier "easy" wins over "hard".
    backend.ReadSeed(NewFolder({
        {"calendar/autumn.json", entry("winter1")},
        {"calendar/winter.json", entry("winter1")},
        {"calendar/winter1.json", entry("winter1")},
        {"calendar/winter2.json", entry("winter2Step")},
        {"calendar/easy.json", entry("any")},
        {"calendar/hard.json", entry("any")},
        {"calendar/older/winter.json", entry("winter1")},
    }));
    EXPECT_THAT(
        TakeErrors(),
        testing::ElementsAre("backend/calendar/autumn.json:1: The quest \"winter1\" belongs to winter",
                             "backend/calendar/winter1.json:1: The quest \"winter1\" belongs to winter",
                             "backend/calendar/hard.json:1: easy has a quest \"any\", too, and only one of them runs",
                             "backend/calendar/older/winter.json:1: Nothing reads this file"));
    // An entry that loses a step is left out as a whole, so there is no quest "autumn", and
    // "winter1" is the step of winter, not a main quest.
    EXPECT_EQ(Quests()["winter1"].AsDictionary()["mainQuest"], Value("winter"));
    EXPECT_FALSE(Quests().Has("autumn"));
}

}
