#include "AuthSdk/AccountFixture.h"

#include "GemSdk/GemInjector.h"
#include "StandIns/Backend/LiveEvents/UserEvents.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"

namespace Kelvane::GemSdk {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using State = GemUserEventState;

// Plays solo, offline and PvP events from start to reward, with the real client and a stand-in for the backend.
class PlayedEventsTest : public AccountTest {
protected:
    PlayedEventsTest() {
        const auto add = [this](std::string_view name, std::string_view category, std::string_view reward) {
            // Doubled braces come out of Format as single ones, while {0} and {1} take the
            // category and the reward. The reward is pasted in as JSON and so must be a complete
            // object.
            WriteFile(folder / "seed/calendar" / name,
                      Format(R"({{"length": 2, "userEvent": {{"eventCategory": "{0}", "scoring": {{"types": ["wins"]}},
                                 "pvp": {{"groupSize": 4}}, "data": {{}}, "rewards": {{"prize": {1}}}}}}})",
                             category, reward));
        };
        // The prize is due at the second win: a score of 1 leaves it without AwardedAt.
        constexpr std::string_view atTwoWins =
            R"({"type": "Progress", "atScores": {"wins": 2}, "items": {"Coins": 9}})";
        add("alone.json", "Solo", atTwoWins);
        add("anywhere.json", "Offline", atTwoWins);
        // Places 1 to 4 cover the whole group of four, so each place earns this prize.
        add("race.json", "Pvp",
            R"({"type": "Final", "atScores": {"minPosition": 1, "maxPosition": 4}, "items": {"Coins": 50}})");
        WriteFile(folder / "seed/people.json", R"({"players": [{"id": "a", "name": "Ada", "account": "1"},
                  {"id": "b", "name": "Bo", "account": "2"}, {"id": "c", "name": "Cy", "account": "3"}]})");
        // The files must be written before the backend reads them, and the client starts last
        // because it logs in to that backend.
        backend.ReadSeed(folder / "seed");
        Play();
    }

    // Starts the client as the game does.
    void Play() {
        // Everything below is set up again on each call, since a restarted client begins with a
        // new Init.
        Start();
        const std::string player = LogIn();
        backend.Steer<StandIns::PlayerStates>()->StoreSocial("pid" + player, {{"unlockedLevel", 5}});
        HostsideGemService::Init(GemSettingsBuilder::Create().Timeout(TimeSpan::FromSeconds(3)).Build());
        Service().OfflineModeConflictResolver(std::make_shared<NewestWins>());
        // Notes the event's id and the count without a separator, so 9 coins from alone become
        // "alone9".
        Service().AddRewardApplier([this](const std::string &item, int32_t count, const GemUserEventPtr &evt,
                                          const std::string &) { granted.push_back(evt->Id + ToText(count)); });
    }
    // Each device has files of its own, and goes on from what it had when it was last used.
    void PlayOn(std::string_view device, const std::shared_ptr<IConflictResolver> &resolver) {
        // The folder has to change before Play, so that the client starts with the files of this
        // device.
        Folders::SetRoot(folder / device);
        Play();
        // Replaces the NewestWins that Play has just set, so it has to come after it.
        Service().OfflineModeConflictResolver(resolver);
        // The lambda keeps only a view of the name, so callers must pass text that outlives the
        // client, such as a literal.
        Service().AddContextProvider([device] { return Dictionary{{"ostrel", device}}; });
    }
    // Looked up on each use and not stored, because Play runs Init again.
    static IGemService &Service() { return *HostsideGemService::Service(); }

    // Asks for events without naming states, so finished ones are found too. It throws if the id
    // is missing, which lets callers use the result without a null check.
    GemUserEventPtr Fetch(std::string_view id) {
        for (const GemUserEventPtr &evt : Await(Service().GetUserEvents({})))
            if (evt->Id == id)
                return evt;
        throw MissingKeyError("There is no event " + std::string(id));
    }
    void PassDays(double days) { clock.Advance(TimeSpan::FromDays(days)); }

    struct NewestWins : IConflictResolver {
        GemUserEventPtr Merge(const GemUserEventPtr &, const GemUserEventPtr &offline,
                              const GemUserEventPtr &online) override {
            // Both events must have UpdatedAt. With equal times the online one is taken.
            return *offline->UpdatedAt > *online->UpdatedAt ? offline : online;
        }
    };
    struct AddsWins : IConflictResolver {
        GemUserEventPtr Merge(const GemUserEventPtr &confirmed, const GemUserEventPtr &offline,
                              const GemUserEventPtr &online) override {
            // Adds to the online score only what this device has won since the last confirmed
            // state: with 5 confirmed, 7 offline and 6 online, the result is 6 + (7 - 5) = 8.
            // Without a confirmed state there is nothing to count from, and the online event stays
            // as it is.
            if (confirmed)
                (*online->Scores)["wins"] += (*offline->Scores)["wins"] - (*confirmed->Scores)["wins"];
            return online;
        }
    };
    std::vector<std::string> granted;
};

TEST_F(PlayedEventsTest, ProgressIsPaidAloneAndAnywhere) {
    for (const std::string_view id : {"alone", "anywhere"}) {
        GemUserEventPtr evt = Await(Service().Start(Fetch(id)));
        EXPECT_EQ(evt->State, State::InProgress);
        evt = Await(Service().UpdateScore(evt, "wins", 1));
        EXPECT_FALSE(evt->Rewards->Find("prize")->AwardedAt);
        evt = Await(Service().UpdateScore(evt, "wins", 2));
        evt = Await(Service().ClaimReward(evt, "prize"));
        EXPECT_TRUE(evt->Rewards->Find("prize")->Claimed);
    }
    EXPECT_THAT(granted, ElementsAre("alone9", "anywhere9"));
    EXPECT_EQ(Fetch("anywhere")->State, State::Rewarded);
    PassDays(2);
    // Once its two days are over, the solo event is Completed and not Rewarded, although its prize
    // was claimed.
    EXPECT_EQ(Fetch("alone")->State, State::Completed);
}

TEST_F(PlayedEventsTest, ACompetitionEndsWithAPlaceAndItsPrize) {
    GemUserEventPtr race = Await(Service().Start(Fetch("race")));
    EXPECT_EQ(race->Pvp->GetUserGroup()->Users.size(), 4u);
    race = Await(Service().UpdateScore(race, "wins", 1000));
    PassDays(2);
    // The event in hand is a copy from before the end, so the final place has to be fetched.
    race = Fetch("race");
    EXPECT_EQ(race->Pvp->FinalPosition, 1);
    EXPECT_EQ(race->State, State::Completed);
    EXPECT_EQ(Await(Service().ClaimReward(race, "prize"))->State, State::Rewarded);
    // Fetched again to see that the state was stored, and not just set on the returned event.
    EXPECT_EQ(Fetch("race")->State, State::Rewarded);
    EXPECT_THAT(granted, ElementsAre("race50"));
}

TEST_F(PlayedEventsTest, NothingIsLostOrPaidTwiceWhileTheBackendIsSilent) {
    GemUserEventPtr evt = Fetch("anywhere");
    // With Always the fault lasts until ClearFaults; without it, as in later tests, it is used up
    // by one request.
    backend.AddFault("/gem/", StandIns::Fault::Silent(), StandIns::Backend::Always);
    evt = Await(Service().Start(evt));
    evt = Await(Service().UpdateScore(evt, "wins", 1));
    evt = Await(Service().UpdateScore(evt, "wins", 2));
    evt = Await(Service().ClaimReward(evt, "prize"));
    EXPECT_TRUE(evt->Offline);
    // Restarts while the backend is still silent, so the score and the claim can come only from
    // what the device has stored.
    Play();
    evt = Fetch("anywhere");
    EXPECT_EQ(*evt->Scores->Find("wins"), 2);
    EXPECT_TRUE(evt->Rewards->Find("prize")->Claimed);

    backend.ClearFaults();
    evt = Fetch("anywhere");
    EXPECT_FALSE(evt->Offline);
    EXPECT_EQ(evt->State, State::Rewarded);
    const std::string player = Await(auth->Authenticated())->PlayerId();
    // Looks at the backend's own record, because the client could show the right state without
    // having delivered it.
    for (const Value &kept : backend.Steer<StandIns::UserEvents>()->Of(player))
        if (const Dictionary event = kept.AsDictionary(); event["eventId"] == Value("anywhere")) {
            EXPECT_EQ(event["state"], Value("Rewarded"));
            EXPECT_EQ(event["scores"].AsDictionary()["wins"], Value(int64_t(2)));
        }
    EXPECT_THAT(granted, ElementsAre("anywhere9"));
}

TEST_F(PlayedEventsTest, OfSeveralDevicesEachAddsWhatItHasWon) {
    const auto playOn = [&](std::string_view device) { PlayOn(device, std::make_shared<AddsWins>()); };
    // Adds one win to what the device itself has kept, without fetching first, so its count may be
    // behind the backend's. The event must already be kept and in progress, since the result of
    // the search is used unchecked.
    const auto winOn = [&](std::string_view device) {
        playOn(device);
        const auto kept = Service().KeptUserEvents({State::InProgress});
        const auto evt = std::ranges::find(kept, "anywhere", &GemUserEvent::Id);
        const int32_t wins = *(*evt)->Scores->Find("wins");
        return *Await(Service().UpdateScore(*evt, "wins", wins + 1))->Scores->Find("wins");
    };
    playOn("phone");
    Await(Service().Start(Fetch("anywhere")));
    playOn("tablet");
    // Gives the tablet its own copy at 0 wins, which winOn needs.
    Fetch("anywhere");
    EXPECT_EQ(winOn("phone"), 1);
    // The tablet goes from 0 to 1 while the backend already has 1 from the phone: 1 + (1 - 0) = 2.
    EXPECT_EQ(winOn("tablet"), 2);
    EXPECT_EQ(winOn("phone"), 3);

    // The backend gets this win, but its answer is lost.
    backend.AddFault("/gem/", StandIns::Fault::Lost());
    EXPECT_EQ(winOn("phone"), 4);
    EXPECT_EQ(winOn("tablet"), 5);
    playOn("phone");
    // The phone's unanswered win is already part of the 5, so it must not be added again to make
    // 6.
    EXPECT_EQ(*Fetch("anywhere")->Scores->Find("wins"), 5);

    backend.AddFault("/gem/", StandIns::Fault::Silent(), StandIns::Backend::Always);
    winOn("phone");
    // The second win builds on the first, unsent one: 5, 6, 7. The backend still has 5.
    EXPECT_EQ(winOn("phone"), 7);
    backend.ClearFaults();
    EXPECT_EQ(winOn("tablet"), 6);
    playOn("phone");
    // The tablet has brought the backend to 6, and the phone adds its two unsent wins.
    EXPECT_EQ(*Fetch("anywhere")->Scores->Find("wins"), 8);
}

TEST_F(PlayedEventsTest, AChangeIsNoNewerForBeingSentLater) {
    const auto newestWins = std::make_shared<NewestWins>();
    PlayOn("phone", newestWins);
    Await(Service().Start(Fetch("anywhere")));
    PlayOn("tablet", newestWins);
    const GemUserEventPtr evt = Fetch("anywhere");
    backend.AddFault("/gem/", StandIns::Fault::Silent(), StandIns::Backend::Always);
    Await(Service().UpdateScore(evt, "wins", 5));
    backend.ClearFaults();
    // Sets the two changes apart in time: the tablet's 5 wins are older than the phone's 1, but
    // are sent after it. If sending renewed UpdatedAt, the 5 would win.
    PassDays(0.1);
    PlayOn("phone", newestWins);
    Await(Service().UpdateScore(Fetch("anywhere"), "wins", 1));
    PassDays(0.1);
    PlayOn("tablet", newestWins);
    EXPECT_EQ(*Fetch("anywhere")->Scores->Find("wins"), 1);
}

TEST_F(PlayedEventsTest, WhatWasWonInAnEventIsNotLostWhereAnotherDeviceHasClosedIt) {
    const auto addsWins = std::make_shared<AddsWins>();
    PlayOn("phone", addsWins);
    const GemUserEventPtr evt = Await(Service().Start(Fetch("anywhere")));
    backend.AddFault("/gem/", StandIns::Fault::Silent(), StandIns::Backend::Always);
    Await(Service().UpdateScore(evt, "wins", 2));
    backend.ClearFaults();
    PlayOn("tablet", addsWins);
    Await(Service().ForceRewarded(Fetch("anywhere")));
    PlayOn("phone", addsWins);
    // Rewarded is not among the states asked for, so the answer need not contain the closed event.
    // The phone's wins must be delivered nevertheless.
    Await(Service().GetUserEvents({State::InProgress, State::Completed}));
    PlayOn("tablet", addsWins);
    EXPECT_EQ(*Fetch("anywhere")->Scores->Find("wins"), 2);
}

// The phone's wins reach the backend only after the race is over, when the tablet has already been given a worse place.
TEST_F(PlayedEventsTest, WinsOfAnotherDeviceBetterAPlace) {
    const auto addsWins = std::make_shared<AddsWins>();
    PlayOn("phone", addsWins);
    Await(Service().Start(Fetch("race")));
    PlayOn("tablet", addsWins);
    Fetch("race");
    PlayOn("phone", addsWins);
    GemUserEventPtr race = Await(Service().UpdateScore(Fetch("race"), "wins", 1));
    backend.AddFault("/gem/", StandIns::Fault::Silent(), StandIns::Backend::Always);
    Await(Service().UpdateScore(race, "wins", 1000));
    backend.ClearFaults();
    PassDays(2);
    PlayOn("tablet", addsWins);
    race = Fetch("race");
    EXPECT_EQ(*race->Scores->Find("wins"), 1);
    EXPECT_GT(race->Pvp->FinalPosition, 1);
    PlayOn("phone", addsWins);
    race = Fetch("race");
    // The phone had 1 win confirmed and 1000 offline, so the merge gives 1 + (1000 - 1) = 1000 and
    // the place is worked out anew.
    EXPECT_EQ(*race->Scores->Find("wins"), 1000);
    EXPECT_EQ(race->Pvp->FinalPosition, 1);
}

// The first fetch stores copies to fall back on, except for Solo events.
TEST_F(PlayedEventsTest, ABadAnswerLeavesTheLastGoodOne) {
    const size_t all = Await(Service().GetUserEvents({})).size();
    using StandIns::Fault;
    for (const Fault &fault : {Fault::Status(500), Fault::Malformed(), Fault::CutOff(), Fault::Lost()}) {
        backend.AddFault("/gem/", fault);
        // The solo event is the one missing, as it has no stored copy. The next request meets no
        // fault and brings it back.
        EXPECT_EQ(Await(Service().GetUserEvents({})).size(), all - 1);
        EXPECT_EQ(Await(Service().GetUserEvents({})).size(), all);
    }
}

TEST_F(PlayedEventsTest, RequestsAreSignedWhereThereIsAKey) {
    backend.Steer<StandIns::UserEvents>()->SetKey("a2V5");
    // Nothing has been fetched before, so there are no stored copies to hide the refusal of an
    // unsigned request.
    EXPECT_THROW(Await(Service().GetUserEvents({})), Error);
    // Play is not used here, because it would run Init with settings that have no key.
    Start();
    LogIn();
    const std::shared_ptr<GemSettings> settings = GemSettingsBuilder::Create().Build();
    CommonSdk::Populate(R"({"hmacKey": "a2V5", "timeout": 2000})", *settings);
    // Settings may end up in a log, so their text must not show the key.
    EXPECT_EQ(settings->ToString().find("a2V5"), std::string::npos);
    HostsideGemService::Init(settings);
    EXPECT_EQ(Await(Service().GetUserEvents({})).size(), 3u);
}

}
}
