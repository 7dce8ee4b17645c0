#pragma once

#include "Hostside/Scene/Component.h"

namespace Norvex {

// Sends an event on the bus when the app pauses and resumes.
class PauseDispatcher final : public Component {
public:
    static void Describe(TypeDescription<PauseDispatcher> type);

protected:
    void OnApplicationPause(bool isPaused) override;

private:
    // Starts as true, so that the first resume is sent although there was no pause before.
    bool currentPauseState = true;
};

}
