#pragma once

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows how long a timebox still runs. May be created before the timebox begins.
class TimeboxTimer final : public Component {
public:
    static void Describe(TypeDescription<TimeboxTimer> type);

protected:
    void OnCreated() override;

private:
    void CheckForEvent();
    void StartTimer();
    void UpdateLabel();
    void OnSecond();
    void OnTimeboxChanged(Norvex::AbstractTimeboxEventEvent &event);

    std::string eventName;
    Ref<Label> timer;
    Norvex::ITimeboxService::Timebox state;
};

}
