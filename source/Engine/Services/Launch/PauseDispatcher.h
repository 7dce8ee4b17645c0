#pragma once

#include "Hostside/Scene/Component.h"

namespace Norvex {

// Tells the event bus when the app pauses and resumes.
class PauseDispatcher final : public Component {
public:
    static void Describe(TypeDescription<PauseDispatcher> type);

protected:
    void OnApplicationPause(bool isPaused) override;

private:
    // So the first resume is told, though no pause came before.
    bool currentPauseState = true;
};

}
