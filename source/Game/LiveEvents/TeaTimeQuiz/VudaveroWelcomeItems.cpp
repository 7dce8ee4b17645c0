/*
 * Keeps the quiz's remaining time up to date in two views of the welcome screen. VudaveroEventItem
 * only fills in the timer hook of its base class, while WelcomeFeaturedVudavero follows
 * SecondTicker itself from Bind until Unbind. Both fetch the model anew on each update.
 */
#include "Game/LiveEvents/TeaTimeQuiz/IVudaveroTaskQuestModel.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/Services/SecondTicker.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// What the quiz shows on the welcome screen. It counts down to the end of the whole event, not of the current task.

class VudaveroEventItem final : public WelcomeEventItem {
public:
    static void Describe(TypeDescription<VudaveroEventItem> type) { type.Base<WelcomeEventItem>(); }

private:
    void UpdateTimerOnSecond() override {
        const auto *quiz = ModelAs<IVudaveroTaskQuestModel>();
        if (quiz && eventTimer)
            ShowTimeLeft(quiz->EventTimeLeft(), quiz->EventTimeLeftText());
    }
};
DESCRIBED_TYPE(VudaveroEventItem, "Tarrowby.VudaveroEventItem")

class WelcomeFeaturedVudavero final : public WelcomeFeaturedEvent {
public:
    void Bind() override {
        WelcomeFeaturedEvent::Bind();
        // The flag is true only with both a label and a quiz model, the same two that UpdateTimer
        // needs. The base class is bound before the model is asked for.
        SecondTicker::Follow({this, &WelcomeFeaturedVudavero::UpdateTimer},
                             timer && ModelAs<IVudaveroTaskQuestModel>());
    }
    void Unbind() override { SecondTicker::Leave({this, &WelcomeFeaturedVudavero::UpdateTimer}); }

    static void Describe(TypeDescription<WelcomeFeaturedVudavero> type) {
        type.Base<WelcomeFeaturedEvent>().Fields<&WelcomeFeaturedVudavero::timer>();
    }

private:
    void UpdateTimer() {
        const auto *quiz = ModelAs<IVudaveroTaskQuestModel>();
        // Once the label or the model is gone, the view stops following the ticker by itself.
        if (timer && quiz)
            timer->SetText(quiz->EventTimeLeftText());
        else
            Unbind();
    }

    Ref<Label> timer;
};
DESCRIBED_TYPE(WelcomeFeaturedVudavero, "Tarrowby.WelcomeFeaturedVudavero")

}
