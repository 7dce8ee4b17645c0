#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// A tool of the debug canvas that shows a template with components of its own. Its page gets the template's name.
class DebugPanel final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        if (!LayoutAsset)
            return;
        page.Root()->SetName(LayoutAsset->Name());
        for (Norvex::IBindableComponent *part : page.Root()->GetComponentsInChildren<Norvex::IBindableComponent>(true))
            part->Bind();
    }

    static void Describe(TypeDescription<DebugPanel> type) { type.Base<AbstractCanvasTool>(); }
};
DESCRIBED_TYPE(DebugPanel, "Tarrowby.DebugPanel")

}
