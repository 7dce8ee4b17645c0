/*
 * Binds an editor to a field, which must not be null because its options are read at once, and
 * adapts the options button to them.
 */
#include "Engine/UI/Desktop/GenericAbstractDataEditor.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

void GenericAbstractDataEditor::Initialize(const std::shared_ptr<AbstractGenericDataField> &newField,
                                           Action changedEvent) {
    dataField = newField;
    dataChangedEvent = std::move(changedEvent);
    if (Transform *const options = GetTransform()->Find("OptionsButton"))
        options->Host()->SetActive(dataField->Options.DisplayComboOption);
    // Comes last, so that the callback finds the field bound and can still change the button's
    // visibility.
    if (dataField->Options.InitializeEditorCallback)
        dataField->Options.InitializeEditorCallback(*this);
}

void GenericAbstractDataEditor::Describe(TypeDescription<GenericAbstractDataEditor> type) { type.Base<Component>(); }
DESCRIBED_TYPE(GenericAbstractDataEditor, "Norvex.GenericAbstractDataEditor")

}
