#pragma once

#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Points a new player of the quiz to its reward, a moment after the screen has come.
class VudaveroRewardBubbleUI final : public Component {
public:
    // False leaves the bubble as it is.
    void Bind(bool shouldShow);

    static void Describe(TypeDescription<VudaveroRewardBubbleUI> type);

protected:
    void OnEnabled() override;

private:
    Routine ShowLater();

    Ref<SceneObject> bubbleGO;
    // Set by Bind, which is called before the screen comes.
    bool isDue = false;
};

}
