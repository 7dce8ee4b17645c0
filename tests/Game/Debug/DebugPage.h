/*
 * Builds one debug tool under a root object of its own and lets a test work it by the texts on the
 * page. A label is found by its exact text; from there the code goes to the label's parent for the
 * field or the step buttons, or up to the enclosing button for a click. A text that is needed but
 * absent throws.
 */
#pragma once

#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Foundation/Errors.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// A page of the developers' menu that has one tool.
struct DebugPage {
    // The tool is named by its class.
    explicit DebugPage(std::string_view tool)
        : widget(Type::Find("Tarrowby." + std::string(tool))->New<AbstractDebugMenuWidget>()) {
        // The callback holds this page's address, so the page must stay in place while the tool
        // can still close it.
        widget->GetRootVisualElement(*root.GetTransform(), [this] { isClosed = true; });
    }
    // The root goes while the widget still lives, since members are destroyed only after this
    // body.
    ~DebugPage() { DestroyImmediate(&root); }

    bool Has(std::string_view text) const { return Find(text) != nullptr; }
    std::string ValueOf(std::string_view caption) const { return Field(caption).Text(); }
    void Type(std::string_view caption, std::string_view text) const {
        // Setting the text is silent, so it takes EndEdit to make the tool read it.
        Field(caption).SetTextWithoutNotify(text);
        Field(caption).EndEdit();
    }
    // Presses "-" or "+" beside the caption.
    void Step(std::string_view caption, std::string_view way) const {
        Get(caption).GetTransform()->Parent()->Find(way)->GetComponent<Button>()->Click();
    }
    void Click(std::string_view text) const { Get(text).GetComponentInParent<Button>()->Click(); }

    const Owned<AbstractDebugMenuWidget> widget;
    SceneObject &root = *SceneObject::New<RectTransform>("Page");
    bool isClosed = false;

private:
    const Label *Find(std::string_view text) const {
        // If two labels have the same text, the first one found wins.
        for (const Label *label : root.GetComponentsInChildren<Label>())
            if (label->Text() == text)
                return label;
        return nullptr;
    }
    const Label &Get(std::string_view text) const {
        const Label *label = Find(text);
        if (!label)
            throw Error("The page has no " + std::string(text));
        return *label;
    }
    TextField &Field(std::string_view caption) const {
        return *Get(caption).GetTransform()->Parent()->GetComponentInChildren<TextField>();
    }
};

}
