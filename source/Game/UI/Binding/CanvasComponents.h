#pragma once

#include "Engine/UI/Binding/BindableContainers.h"
#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

// A group of components that is bound by the nearest canvas view or world above it. Other binders in between are
// ignored.
class CanvasComponentContainer : public Norvex::BindableComponentContainer, public Norvex::IBindableCanvasComponent {
public:
    void OnShowComplete() override {}
    void OnHideComplete() override {}

    static void Describe(TypeDescription<CanvasComponentContainer> type);

protected:
    Norvex::IComponentBinder *FindBinder() const override { return FindBinderOf<IBindableCanvasComponent>(); }
};

// Gives a rectangle the size of its layout group, once each time that it is bound. At other times, the layout group is
// switched off.
class ContentSizeUpdater final : public Norvex::BindableCanvasComponent {
public:
    // Called once, when the size has been set.
    Action OnLayoutUpdate;

    void Bind() override;
    void Unbind() override { layoutGroup->SetEnabled(false); }

    static void Describe(TypeDescription<ContentSizeUpdater> type);

protected:
    void OnCreated() override;

private:
    Routine UpdateLayout();

    Ref<RectTransform> contentContainer;
    Ref<LayoutGroup> layoutGroup;
    bool verticalSizing = true;
    bool horizontalSizing = false;
};

}
