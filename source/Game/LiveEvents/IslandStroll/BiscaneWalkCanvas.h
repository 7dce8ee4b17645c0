#pragma once

#include "Engine/UI/Screens/CanvasView.h"

namespace Tarrowby {

class IWelcomeScreenBadge;

// The controls and counters on the screen in the world of the island stroll.
class BiscaneWalkCanvas final : public Norvex::CanvasView {
public:
    void BindComponents() override;
    static void Describe(TypeDescription<BiscaneWalkCanvas> type);

protected:
    void OnCreated() override;

private:
    // Loads the pictures of the player and his friends.
    void OnGameFriendsHandlerProcessed();

    Ref<IWelcomeScreenBadge> eventBadge;
};

}
