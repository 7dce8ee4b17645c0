#pragma once

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// For a game that is only watched: switches off campaigns, the offer to restore lost progress, and popups that come by
// themselves. Belongs on the root's object.
class QuietGame final : public Component {
public:
    // Switches off campaigns, popups and the like. All services must already exist.
    static void KeepQuiet();

    static void Describe(TypeDescription<QuietGame> type);

protected:
    void OnCreated() override;
};

}
