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
    // Otherwise touches go through to what lies behind.
    bool BlocksRaycasts() const { return blocksRaycasts; }
    void SetBlocksRaycasts(bool does) { blocksRaycasts = does; }
    // Then groups further up don't count here.
    bool IgnoresParentGroups() const { return ignoresParentGroups; }
    void SetIgnoresParentGroups(bool does);

    // What all groups on the object and above it say together.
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
    // As it was told last.
    bool wasInteractable = true;
};

// Hears when a group on its object or above it begins or ceases to allow interaction.
class ICanvasGroupObserver {
public:
    virtual ~ICanvasGroupObserver() = default;
    virtual void OnCanvasGroupChanged() = 0;
};

}

using namespace Hostside;
