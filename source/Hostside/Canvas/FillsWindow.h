#pragma once

#include "Hostside/Scene/Component.h"

namespace Hostside {

// The canvas beside it takes the whole window, also where the screen is only a part of that (see ScreenArea).
class FillsWindow final : public Component {
public:
    static void Describe(TypeDescription<FillsWindow> type);
};

}

using namespace Hostside;
