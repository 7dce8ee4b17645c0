#pragma once

#include "Engine/UI/Screens/CanvasView.h"

namespace Tarrowby {

class IWelcomeScreenBadge;

// The screen over the world of the walk.
class BiscaneWalkCanvas final : public Norvex::CanvasView {
public:
    void BindComponents() override;
    static void Describe(TypeDescription<BiscaneWalkCanvas> type);

protected:
    void OnCreated() override;

private:
    // Fetches the pictures of all who may be seen on the way.
    void OnGameFriendsHandlerProcessed();

    Ref<IWelcomeScreenBadge> eventBadge;
};

}
