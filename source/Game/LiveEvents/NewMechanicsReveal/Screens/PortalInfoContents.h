#pragma once

#include "Game/LiveEvents/NewMechanicsReveal/PortalEffects.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class NewMechanicsRevealQuestModel;

// Fills in the texts of a template that explains how a portal is opened, or what an open one brings. Belongs on that
// template.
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

// The part of a screen that explains the portal. Its content comes from a template, which differs with the portal's
// behaviour.
class PortalInfoHolder {
public:
    // Logs an error and shows nothing if contentTemplate is null.
    void Setup(NewMechanicsRevealQuestModel &portal, const Ref<SceneObject> &contentTemplate);
    AbstractNewMechanicsRevealInfoPopupContainer *Content() const { return infoPopupContainer.Get(); }

    static void Describe(TypeDescription<PortalInfoHolder> type);

private:
    Ref<Transform> infoSubTemplateParent;
    Ref<AbstractNewMechanicsRevealInfoPopupContainer> infoPopupContainer;
    NewMechanicsRevealDynamicTemplate dynamicTemplate;
};

}
