#pragma once

#include "Game/LiveEvents/NewMechanicsReveal/PortalEffects.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class NewMechanicsRevealQuestModel;

// On the templates that tell how a portal is opened, or what it has brought. Each thing that portals lead to has its
// own.
class AbstractNewMechanicsRevealInfoPopupContainer : public Component {
public:
    virtual void Setup(NewMechanicsRevealQuestModel &portal) { eventModel = &portal; }
    virtual void Display();
    virtual void Hide();
    virtual void OnShowComplete() {}
    virtual void OnHideComplete() {}

    static void Describe(TypeDescription<AbstractNewMechanicsRevealInfoPopupContainer> type);

protected:
    static void Show(const Ref<Label> &label, const std::string &text);

    Ref<NewMechanicsRevealQuestModel> eventModel;

private:
    Ref<Animator> animator;
};

// Where a screen shows such a template.
class PortalInfoHolder {
public:
    // None, after an error in the log, where the event has none.
    void Setup(NewMechanicsRevealQuestModel &portal, const Ref<SceneObject> &contentTemplate);
    AbstractNewMechanicsRevealInfoPopupContainer *Content() const { return infoPopupContainer.Get(); }

    static void Describe(TypeDescription<PortalInfoHolder> type);

private:
    Ref<Transform> infoSubTemplateParent;
    Ref<AbstractNewMechanicsRevealInfoPopupContainer> infoPopupContainer;
    NewMechanicsRevealDynamicTemplate dynamicTemplate;
};

}
