/*
 * Runs one widget first with nothing to request and then with a request that the test completes by
 * hand. The button shows whether a run is under way, while the callback marks and the status text
 * show how it ended.
 */
#include "Engine/UI/PieceFixture.h"

#include "Game/UI/Utilities/ServiceWidgets.h"

#include "CommonSdk/Executor/Future.h"
#include "Engine/Services/EngineEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

namespace {

// A widget whose request the test answers through `future`. While that is null, there is nothing to request.
struct PendingWidget final : ServiceActionUIWidget {
    static void Describe(TypeDescription<PendingWidget> type) { type.Base<ServiceActionUIWidget>(); }
    Request Run() override { return future; }
    std::shared_ptr<Kelvane::CommonSdk::ISettableFuture<bool>> future;
};
DESCRIBED_TYPE(PendingWidget, "Tests.PendingWidget")

using Norvex::PieceTest;

}

TEST_F(PieceTest, AWidgetsButtonRestsDuringARunAndASubscriberCanFailIt) {
    using namespace Kelvane::CommonSdk;
    auto &widget = Show<PendingWidget>(R"({"components": {"PendingWidget": {"startButton": "Start"}},
        "children": [{"name": "Start", "components": {"Image": {}, "Button": {}}}]})");
    Button &button = *Ref<Button>(widget.GetComponentInChildren<Button>());
    std::string started, outcomes;
    Norvex::Services::Event()->AddEventHandler<Norvex::OnButtonPressedEvent>(
        [&](Norvex::OnButtonPressedEvent &event) { started += event.Context; });

    button.Click();
    EXPECT_EQ(started, "PendingWidget");
    EXPECT_TRUE(button.Interactable()) << "there was nothing to do";

    widget.future = std::make_shared<ISettableFuture<bool>>(std::weak_ptr<IExecutor>());
    // The mark is added before the throw, so "+-" shows that this handler ran first and that its
    // exception then turned a successful request into a failure.
    widget.ActionCompleteCB.Add([&] {
        outcomes += "+";
        throw InvalidOperationError("spoilt");
    });
    widget.ActionFailCB.Add([&](const std::exception_ptr &) { outcomes += "-"; });
    widget.ExecuteAction();
    EXPECT_FALSE(button.Interactable());
    // No frame is stepped after this call, so the callbacks must have run by the time it returns.
    widget.future->SetValue(true);
    EXPECT_EQ(outcomes, "+-");
    EXPECT_EQ(widget.Status(), "Failure: spoilt");
    EXPECT_TRUE(button.Interactable());
    // The count also covers the first click, so a run with nothing to request logs no error.
    EXPECT_EQ(TakeErrors().size(), 1u);
}

}
