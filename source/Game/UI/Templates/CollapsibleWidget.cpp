#include "Foundation/Describe.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The elements of a section that can be folded. The template connects the toggle to the content.
class CollapsibleWidget final : public Component {
public:
    static void Describe(TypeDescription<CollapsibleWidget> type) {
        type.Base<Component>()
            .Fields<&CollapsibleWidget::title, &CollapsibleWidget::content, &CollapsibleWidget::toggle>();
    }

private:
    Ref<Label> title;
    Ref<SceneObject> content;
    Ref<Toggle> toggle;
};
DESCRIBED_TYPE(CollapsibleWidget, "Tarrowby.CollapsibleWidget")

}
