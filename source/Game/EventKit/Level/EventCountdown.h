#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Controls/Looks.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// On a timer of the kit: shows how long any event still runs.
class EventCountdown final : public Component {
public:
    // None lets it rest.
    void Follow(Norvex::IEventModel *newModel);

    static void Describe(TypeDescription<EventCountdown> type);

private:
    void OnSecond();

    Ref<Hostside::Label> timeText;
    // "running", "low" and "ended".
    Ref<Norvex::Looks> looks;

    Ref<Norvex::IEventModel> model;
    Norvex::ServiceRef<Norvex::SecondTicker> secondTicker;
};

}
