#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// On the class of a widget: the page of the developers' menu that has it. The names of pages within pages are joined
// by "/"; without any it is the first page.
struct DebugMenuWidgetAttribute {
    std::string_view Section;
};

// A tool of the developers' menu.
class AbstractDebugMenuWidget : public DataAsset {
public:
    // Puts its controls into the object, whenever its page is built.
    virtual void BindOrGenerateUI(SceneObject &root) = 0;
    virtual void OnDebugMenuClosed() {}

    static void Describe(TypeDescription<AbstractDebugMenuWidget> type);
};

}
