/*
 * Builds the scene that screen tests run in. The constructor binds the basic services first, then
 * writes a template to the test's content folder, instantiates it and binds the components found
 * on it, so that tests and screens get them from the service container. Order() reads the direct
 * children of the same root to show how they are stacked.
 */
#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/ContentFixture.h"

namespace Norvex {

// A stage with the objects and services that screens need, and a content folder for the test.
class ScreensTest : public ContentTest {
protected:
    ScreensTest() {
        services.BindInstance(std::make_shared<LoggingService>());
        services.BindInstance(std::make_shared<EventService>());
        services.BindInstance(std::make_shared<BlockadeService>());
        services.BindInstance(std::make_shared<AsyncService>());
        services.BindInstance(std::make_shared<AssetService>());

        // The containers share the root object, while the overlay is a child and has to be
        // searched for below it. Its backgroundImage names the inactive child Dim.
        Write("screens", R"({"type": "Template", "object": {
            "components": {"Canvas": {}, "CanvasViewContainer": {}, "PopupContainer": {}, "CanvasEffectContainer": {}},
            "children": [{
                "name": "Overlay", "components": {"CanvasOverlay": {"backgroundImage": "Dim", "blockadeType": "Popups"}},
                "children": [{"name": "Dim", "active": false, "components": {"RawImage": {}}}]
            }]
        }})");
        screens = Instantiate(ContentLoader::Current().Load<SceneObject>("screens"))->GetTransform();
        services.BindInstance(screens->GetComponent<CanvasViewContainer>());
        services.BindInstance(screens->GetComponent<PopupContainer>());
        services.BindInstance(screens->GetComponent<CanvasEffectContainer>());
        services.BindInstance(screens->GetComponentInChildren<CanvasOverlay>());
    }

    // The names of the screens' objects, from back to front.
    std::vector<std::string> Order() const {
        std::vector<std::string> names;
        for (const Transform *child : screens->Children())
            names.push_back(child->Name());
        return names;
    }

    Services &services = Services::Container();
    Transform *screens;
    // Members are constructed before the constructor's body binds the overlay, so this must not be
    // used earlier than that.
    ServiceRef<CanvasOverlay> overlay;
};

}
