#include "Game/EventKit/Gem/GemServiceWrapper.h"

#include "CommonSdk/Injection/ServiceInjector.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Game/EventKit/Gem/FakeGemModel.h"
#include "Game/Events/NetworkEvents.h"
#include "GameServices/data/Data.h"
#include "GemSdk/GemFixture.h"

namespace Tarrowby {
namespace {

using namespace Kelvane::GemSdk;
using Kelvane::CommonSdk::HttpServiceTimeoutException;

struct GemServiceWrapperTest : GemTest, Target {
    GemServiceWrapperTest() {
        Norvex::Services::Container().BindInstance(std::make_shared<Norvex::LoggingService>());
        Norvex::Services::Container().BindInstance(std::make_shared<Norvex::EventService>());
        Norvex::Services::Event()->AddEventHandler<NetworkOffline>(this, &GemServiceWrapperTest::CountOffline);
        Start();
        using namespace Kelvane::CommonSdk;
        struct Injector : ServiceInjector<IGemService> {
            explicit Injector(std::shared_ptr<IGemService> given) {
                service = [given] { return given; };
            }
        };
        ScopedService::InitService<IGemService>([&](const ScopePtr &scope) {
            scope->GetInjector<IServiceInjector<IGemService>>([&] { return std::make_shared<Injector>(service); });
        });
    }
    void CountOffline(NetworkOffline &) { journal += "offline "; }
    Action Note(std::string_view text) {
        return [this, text] { journal.append(text).append(" "); };
    }
    // Records the event's state at the time of the call.
    Action NoteState() {
        return [this] { journal += NameOf(model.userEvent->State) + " "; };
    }

    GemServiceWrapper wrapper;
    struct Model : FakeGemModel, Target {
        std::string Id() const override { return userEvent->Uuid; }
        bool IsActive() const override { return true; }
        int64_t TimeLeft() const override { return 1; }
        const std::vector<Owned<DataAsset>> &Components() const override { return components; }

        std::vector<Owned<DataAsset>> components;
    } model;
    std::string journal;
};

TEST_F(GemServiceWrapperTest, TheModelHasTheAnswerBeforeItsCallerHearsOfIt) {
    const GemUserEventPtr before = model.userEvent = Running(GemEventCategory::Solo);
    wrapper.Complete(model, NoteState(), Note("failed"));
    Wait(101);
    const GemUserEventPtr answer = Running(GemEventCategory::Solo);
    answer->State = GemUserEventState::Rewarded;
    inner->Answer(200, InEnvelope(*answer));
    EXPECT_EQ(journal, "Rewarded ");
    EXPECT_NE(model.userEvent, before);
}

TEST_F(GemServiceWrapperTest, OnlyAnOfflineEventIsChangedBeforeTheServiceAgrees) {
    for (const auto category : {GemEventCategory::Offline, GemEventCategory::Pvp, GemEventCategory::Solo}) {
        model.userEvent = Running(category);
        model.userEvent->State = GemUserEventState::Ready;
        wrapper.Start(model);
        EXPECT_EQ(model.userEvent->State == GemUserEventState::InProgress, category == GemEventCategory::Offline);
    }
}

TEST_F(GemServiceWrapperTest, AFailureOfTheNetworkIsToldToTheGame) {
    const GemUserEventPtr evt = model.userEvent = Running(GemEventCategory::Solo);
    wrapper.GetUserEvent(model, {}, Note("failed"));
    inner->Fail(HttpServiceTimeoutException());
    EXPECT_EQ(std::exchange(journal, ""), "offline failed ");
    wrapper.GetUserEvent(model, {}, Note("failed"));
    inner->Answer(500);
    EXPECT_EQ(std::exchange(journal, ""), "failed ");
    wrapper.UpdateData(model, 5, Note("done"), Note("failed"));
    wrapper.ClaimReward({&model, {}}, Note("done"), Note("empty"));
    wrapper.ClaimReward({nullptr, {"a"}}, Note("done"), Note("nobody"));
    wrapper.DeleteUserEvent(model, [this](bool isDeleted) { journal += isDeleted ? "deleted" : "kept"; });
    inner->Answer(404);
    EXPECT_EQ(journal, "failed empty nobody kept");
    EXPECT_EQ(model.userEvent, evt);
}

TEST(GemOfflineConflictResolver, KeepsTheCopyThatWasChangedLast) {
    const auto changedAt = [](GemTime time) {
        const auto evt = std::make_shared<GemUserEvent>();
        evt->UpdatedAt = time;
        return evt;
    };
    const GemTime time = DateTime(2024, 1, 1), later = time->AddMilliseconds(1);
    const struct {
        GemTime offline, online;
        bool keepsOffline;
    } cases[] = {{later, time, true}, {time, time, false}, {time, later, false}, {{}, time, false}, {later, {}, false}};
    for (const auto &[offlineTime, onlineTime, keepsOffline] : cases) {
        const auto offline = changedAt(offlineTime), online = changedAt(onlineTime);
        EXPECT_EQ(GemOfflineConflictResolver().Merge(nullptr, offline, online), keepsOffline ? offline : online);
    }
}

TEST(GemOfflineConflictResolver, AddsWhatBothDevicesHaveWon) {
    // Makes a copy of an event with its state, wins, rewards "a" and "b", data, and time of the last change.
    const auto copy = [](std::string_view state, int32_t wins, std::string_view a, std::string_view b,
                         std::string_view data, int32_t updatedAt) {
        const auto reward = [](std::string_view is) {
            return is.empty() ? "{}" : Format(R"({{"awardedAt":1,"claimed":{0}}})", is == "claimed" ? "true" : "false");
        };
        return std::make_shared<GemUserEvent>(Kelvane::CommonSdk::FromJson<GemUserEvent>(Format(
            R"({{"state":"{0}","scores":{{"wins":{1}}},"rewards":{{"a":{2},"b":{3}}},"data":{4},"updatedAt":{5}}})",
            state, wins, reward(a), reward(b), data, updatedAt)));
    };
    constexpr std::string_view known = R"({"tasks":{"1":{"progress":4}}})";
    const struct {
        GemUserEventPtr offline, online;
        std::string_view expected;
    } cases[] = {
        {copy("InProgress", 5, "claimed", "", known, 9), copy("InProgress", 4, "won", "won", R"({"x":1})", 8),
         R"(InProgress 6 claimed won {"x":1})"},
        {copy("InProgress", 5, "won", "won", R"({"tasks":{"1":{"progress":6}},"x":2})", 9),
         copy("Rewarded", 3, "claimed", "", R"({"tasks":{"1":{"progress":5}},"x":1})", 8),
         R"(Completed 5 claimed won {"tasks":{"1":{"progress":7}},"x":2})"},
        // The event was restarted on the other device.
        {copy("InProgress", 5, "claimed", "", known, 9), copy("InProgress", 1, "", "", R"({"run":1})", 8),
         R"(InProgress 1   {"run":1})"},
        // This device has played a small game that the other one has closed. The game opens again, unless its closing
        // has paid a prize.
        {copy("InProgress", 3, "won", "", R"({"inStartState":false,"spins":2})", 8),
         copy("Rewarded", 3, "won", "", known, 9), R"(InProgress 3 won  {"inStartState":false,"spins":2})"},
        {copy("InProgress", 3, "won", "", R"({"inStartState":false,"spins":2})", 8),
         copy("Rewarded", 3, "won", "", R"({"prizesAtEnd":1})", 9),
         R"(Rewarded 3 won  {"prizesAtEnd":1,"inStartState":false,"spins":2})"},
    };
    for (const auto &[offline, online, expected] : cases) {
        const GemUserEventPtr confirmed = copy("InProgress", 3, "won", "", known, 7);
        const GemUserEventPtr merged = GemOfflineConflictResolver().Merge(confirmed, offline, online);
        const auto told = [&](std::string_view id) {
            const GemUserEventReward &reward = *merged->Rewards->Find(id);
            return reward.Claimed ? "claimed" : reward.AwardedAt ? "won" : "";
        };
        EXPECT_EQ(Format("{0} {1} {2} {3} {4}", NameOf(merged->State), *merged->Scores->Find("wins"), told("a"),
                         told("b"), Json::Stringify(merged->Data)),
                  expected);
    }
}

// The other device has closed the Waffle Draw. It is opened again if this device has filled another waffle, but not for
// tickets alone.
TEST(GemOfflineConflictResolver, AWaffleIsStillDrawnButTicketsBringNoSecondDraw) {
    const auto copy = [](std::string_view state, std::string_view data) {
        return std::make_shared<GemUserEvent>(Kelvane::CommonSdk::FromJson<GemUserEvent>(
            Format(R"({{"state":"{0}","event":{{"data":{{"className":"KenoGemModel"}}}},"data":{1}}})", state, data)));
    };
    constexpr std::string_view known = R"({"inStartState":false,"tokens":9,"cards":[7]})";
    const auto stateWith = [&](std::string_view own) {
        return GemOfflineConflictResolver()
            .Merge(copy("InProgress", known), copy("InProgress", own), copy("Rewarded", known))
            ->State;
    };
    EXPECT_EQ(stateWith(R"({"inStartState":false,"tokens":11,"cards":[7]})"), GemUserEventState::Rewarded);
    EXPECT_EQ(stateWith(R"({"inStartState":false,"tokens":4,"cards":[7,9]})"), GemUserEventState::InProgress);
}

// Merges two copies of an event that have both changed since the confirmed copy: this device's own copy, and the latest
// copy from another device ("present").
TEST(GemOfflineConflictResolver, MakesOneOfWhatBothDevicesHavePlayed) {
    struct Case {
        std::string_view confirmed, own, present, expected, expectedWhereOwnIsLater = expected;
    };
    const Case cases[] = {
        // First case: a win on the other device doesn't undo the stamp card that this one has dealt for lost levels.
        // Second case: the other device has finished the card, so this device's new wins count for the next one.
        {"{scores:{loseStreak:2}, data:{state:0}}", "{scores:{loseStreak:0, levelWin:1}, data:{state:1, run:1}}",
         "{scores:{loseStreak:0}, data:{state:0}}", R"({"levelWin":1,"loseStreak":0} {"run":1,"state":1})"},
        {"{scores:{levelWin:3, levelLose:0}, data:{state:1, run:1}}",
         "{scores:{levelWin:5, levelLose:1}, data:{state:1, run:1}}",
         "{scores:{levelWin:0, levelLose:0}, data:{state:0, run:2}}",
         R"({"levelLose":0,"levelWin":2} {"run":2,"state":0})"},
        // Both devices have dealt a card, or both have begun the event. Only the later copy's data is kept, so there
        // are two results: the first if the other device's copy is later, the second if this device's is.
        {"{data:{}}", "{data:{run:1, card:{a:1}}}", "{data:{run:1, card:{b:1}}}", R"({} {"card":{"b":1},"run":1})",
         R"({} {"card":{"a":1},"run":1})"},
        {"{}", "{data:{tokens:10, tasks:{a:1}}}", "{data:{tokens:3, tasks:{b:1}}}",
         R"({} {"tasks":{"b":1},"tokens":3})", R"({} {"tasks":{"a":1},"tokens":10})"},
        // This device's copy is kept. First case: the other device has only opened the event. Second case: this device
        // has won a chest and begun the next run, but on the other device the chest has expired.
        {"{}", "{data:{tokens:10, played:true}}", "{data:{tokens:3}}", R"({} {"played":true,"tokens":10})"},
        {"{data:{run:1}}", "{data:{run:2, score:3}}", "{data:{run:1, taskIndex:1, played:true}}",
         R"({} {"run":2,"score":3})"},
        // The changes on both devices would bring the losing streak to -1 (2 - 2 - 1), but it is never less than 0.
        {"{scores:{loseStreak:2}, data:{}}", "{scores:{loseStreak:0}, data:{}}", "{scores:{loseStreak:1}, data:{}}",
         R"({"loseStreak":0} {})"},
        // Captain's Chests: one device has opened the chest, so the level won on the other counts for the next one.
        {"{data:{taskIndex:1, score:3}}", "{data:{taskIndex:2, score:0}}", "{data:{taskIndex:1, score:4}}",
         R"({} {"score":1,"taskIndex":2})"},
        // Both devices have opened the chest: the levels that they have won for the next one are added up.
        {"{data:{taskIndex:1, score:3}}", "{data:{taskIndex:2, score:1}}", "{data:{taskIndex:2, score:2}}",
         R"({} {"score":3,"taskIndex":2})"},
        // Both devices have begun a new run: the levels that they have won in it are added up.
        {"{data:{taskIndex:1, score:2}}", "{data:{taskIndex:2, score:1, run:1}}",
         "{data:{taskIndex:2, score:2, run:1}}", R"({} {"run":1,"score":3,"taskIndex":2})"},
        // One device has finished a task, so the level won on the other counts for the next task.
        {"{data:{task:0, won:1}}", "{data:{task:1, won:0}}", "{data:{task:0, won:2}}", R"({} {"task":1,"won":1})"},
        // Waffle Draw: the cards and bonusRewards of both devices are kept, and the tokens that both have paid are
        // subtracted.
        {"{data:{tokens:20, cards:[1], bonusRewards:{Coins:5}}}",
         "{data:{tokens:10, cards:[1,7], bonusRewards:{Coins:15}}}",
         "{data:{tokens:15, cards:[1,9], bonusRewards:{Coins:5, Fork:1}}}",
         R"({} {"bonusRewards":{"Coins":15,"Fork":1},"cards":[1,9,7],"tokens":5})"},
        {"{data:{tokens:10}}", "{data:{tokens:0}}", "{data:{tokens:1}}", R"({} {"tokens":0})"},
        // Both devices have marked numbers on the current card. Only the marks of one device stay, and the tokens for
        // the other's are returned.
        {"{data:{tokens:9, currCard:1}}", "{data:{tokens:7, currCard:7}}", "{data:{tokens:6, currCard:57}}",
         R"({} {"currCard":57,"tokens":6})"},
        // Bingo: wildSpacesChosen has a bit for each space. First case: a space that both devices have chosen is paid
        // for only once. Second case: the balls drawn on both devices are added up.
        {"{data:{wildMeter:25}}", "{data:{wildMeter:5, wildSpacesChosen:3, wildPrice:10}}",
         "{data:{wildMeter:17, wildSpacesChosen:2, wildPrice:10}}",
         R"({} {"wildMeter":7,"wildPrice":10,"wildSpacesChosen":3})"},
        {"{data:{spins:30, spinSeqPos:5}}", "{data:{spins:20, spinSeqPos:15}}", "{data:{spins:25, spinSeqPos:10}}",
         R"({} {"spins":15,"spinSeqPos":20})"},
        // Cupcakes: the player continues at the further stage, with the tokens that were won on both devices.
        {"{data:{currentStageIndex:1, guesses:[1], tokens:9, run:2}}",
         "{data:{currentStageIndex:2, guesses:[], tokens:4, run:3}}",
         "{data:{currentStageIndex:1, guesses:[1,2], tokens:12, run:2}}",
         R"({} {"currentStageIndex":2,"guesses":[],"run":3,"tokens":7})"},
        // Cupcakes were added to the guess on both devices, for a token each: two on this one (1073 is 0x431, a digit
        // for each cupcake), one on the other (49 is 0x31). This device's guess stays, and the other's token is
        // returned.
        {"{data:{tokens:9, currentGuess:1, previousGuesses:[33]}}",
         "{data:{tokens:7, currentGuess:1073, previousGuesses:[33]}}",
         "{data:{tokens:8, currentGuess:49, previousGuesses:[33]}}",
         R"({} {"currentGuess":1073,"previousGuesses":[33],"tokens":7})"},
    };
    const auto copy = [](std::string_view text, int32_t updatedAt) {
        const auto tree = gs::data::JSON::LaxParse<Dictionary>(text);
        tree.Set("updatedAt", updatedAt);
        return std::make_shared<GemUserEvent>(Kelvane::CommonSdk::FromJson<GemUserEvent>(Json::Stringify(tree)));
    };
    for (const Case &each : cases)
        for (const bool isOwnLater : {false, true}) {
            const GemUserEventPtr merged = GemOfflineConflictResolver().Merge(
                copy(each.confirmed, 1), copy(each.own, isOwnLater ? 3 : 2), copy(each.present, isOwnLater ? 2 : 3));
            const Dictionary scores;
            for (const auto &[id, score] : *merged->Scores)
                scores.Set(id, score);
            EXPECT_EQ(Format("{0} {1}", Json::Stringify(Json::WithSortedKeys(scores)),
                             Json::Stringify(Json::WithSortedKeys(merged->Data))),
                      isOwnLater ? each.expectedWhereOwnIsLater : each.expected);
        }
}

}
}
