#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Outlines the part of the screen that is free of cameras and rounded corners.
class SafeAreaDebugWidget final : public Component {
public:
    static constexpr std::string_view GO_NAME = "SafeAreaDebugWidget";

    // Does nothing while the debug tools are disabled.
    static void ToggleSafeArea();

    static void Describe(TypeDescription<SafeAreaDebugWidget> type);

protected:
    void OnUpdate() override;

private:
    void Toggle();

    Ref<RectTransform> outline;
    bool isDrawSafeArea = false;
};

}
