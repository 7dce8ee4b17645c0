#pragma once

#include "Hostside/Scene/Component.h"

namespace Hostside {

// Makes the canvas on its object fill the whole window, even where the screen is only a part of the window (see
// ScreenArea).
class FillsWindow final : public Component {
public:
    static void Describe(TypeDescription<FillsWindow> type);
};

}

using namespace Hostside;
