#pragma once

#include "Engine/UI/Binding/BindableContainers.h"
#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

// A group that binds with its canvas view, past other binders on the way.
class CanvasComponentContainer : public Norvex::BindableComponentContainer, public Norvex::IBindableCanvasComponent {
public:
    void OnShowComplete() override {}
    void OnHideComplete() override {}

    static void Describe(TypeDescription<CanvasComponentContainer> type);

protected:
    Norvex::IComponentBinder *FindBinder() const override { return FindBinderOf<IBindableCanvasComponent>(); }
};

// Gives a rectangle the size of its layout once when it is bound. The layout rests the remaining time.
class ContentSizeUpdater final : public Norvex::BindableCanvasComponent {
public:
    // Called once, when that is done.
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
