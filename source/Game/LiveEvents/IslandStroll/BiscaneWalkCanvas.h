#pragma once

#include "Engine/UI/Screens/CanvasView.h"

namespace Tarrowby {

class IWelcomeScreenBadge;

// The user interface in the world of the walk.
class BiscaneWalkCanvas final : public Norvex::CanvasView {
public:
    void BindComponents() override;
    static void Describe(TypeDescription<BiscaneWalkCanvas> type);

protected:
    void OnCreated() override;

private:
    // Registers the pictures of the player and his friends.
    void OnGameFriendsHandlerProcessed();

    Ref<IWelcomeScreenBadge> eventBadge;
};

}
