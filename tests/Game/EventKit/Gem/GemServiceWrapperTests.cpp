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
        EXPECT_EQ(GemOfflineConflictResolver().Merge(offline, online), keepsOffline ? offline : online);
    }
}

}
}
