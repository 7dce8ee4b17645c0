#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/UI/Controls/Looks.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

class EventCountdown final : public Component {
public:
    // Null stops the countdown.
    void Follow(Norvex::IEventModel *newModel);

    static void Describe(TypeDescription<EventCountdown> type);

private:
    void OnSecond();

    Ref<Hostside::Label> timeText;
    // Has the looks "running", "low" and "ended", for the phases of the countdown.
    Ref<Norvex::Looks> looks;

    Ref<Norvex::IEventModel> model;
};

}
