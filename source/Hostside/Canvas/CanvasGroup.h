#pragma once

#include "Hostside/Canvas/RectTransform.h"

namespace Hostside {

// Fades everything below its object, and switches whether it can be used and touched.
class CanvasGroup final : public RectComponent {
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float newAlpha) { alpha = newAlpha; }
    bool IsInteractable() const { return isInteractable; }
    void SetInteractable(bool is);
    // Whether touches stop at the group's objects. Otherwise they go through to what lies behind.
    bool BlocksRaycasts() const { return blocksRaycasts; }
    void SetBlocksRaycasts(bool does) { blocksRaycasts = does; }
    // Whether the groups further up in the hierarchy have no effect on this one.
    bool IgnoresParentGroups() const { return ignoresParentGroups; }
    void SetIgnoresParentGroups(bool does);

    // Whether all groups on the object and its ancestors allow interaction.
    static bool AllowInteraction(const Component &component);

    static void Describe(TypeDescription<CanvasGroup> type);

    void OnFieldsChanged() override;

protected:
    void OnEnabled() override { OnSwitched(); }
    void OnDisabled() override { OnSwitched(); }

private:
    void OnSwitched();
    void Tell() const;

    float alpha = 1;
    bool isInteractable = true;
    bool blocksRaycasts = true;
    bool ignoresParentGroups = false;
    // The value that the observers were last notified of.
    bool wasInteractable = true;
};

// Is notified when the groups on its object and its ancestors begin or cease to allow interaction.
class ICanvasGroupObserver {
public:
    virtual ~ICanvasGroupObserver() = default;
    virtual void OnCanvasGroupChanged() = 0;
};

}

using namespace Hostside;
