#pragma once

#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Points a new player of the quiz to its reward, a moment after the screen has come.
class VudaveroRewardBubbleUI final : public Component {
public:
    // Shows the bubble if shouldShow is true; otherwise changes nothing.
    void Bind(bool shouldShow);

    static void Describe(TypeDescription<VudaveroRewardBubbleUI> type);

protected:
    void OnEnabled() override;

private:
    Routine ShowLater();

    Ref<SceneObject> bubbleGO;
    // True from the call of Bind until the component is enabled, which then shows the bubble.
    bool isDue = false;
};

}
