#include "Game/EventKit/Gem/GemServiceWrapper.h"

#include "CommonSdk/Injection/ServiceInjector.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Game/EventKit/Gem/FakeGemModel.h"
#include "Game/Events/NetworkEvents.h"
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
    // What a member of the model says at the time of the call.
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
    // Reward "a" is awarded at once, "b" not yet. The device's copy is the later one.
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
        {copy("InProgress", 5, "claimed", "", known, 9), copy("InProgress", 1, "", "", R"({"x":1})", 8),
         R"(InProgress 1   {"x":1})"},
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

}
}
