#pragma once

#include "Engine/UI/Desktop/GenericAbstractDataEditor.h"
#include "Engine/UI/Desktop/PexlarVectorInput.h"
#include "LevelEditor/Fields/EditedType.h"

namespace Hostside {
class Label;
class TextField;
class Toggle;
}

namespace Norvex {
class ComboBox;
class DesktopSlider;
}

// The editors of single values. Each shows its field and writes into it, and does nothing with values of other types.
namespace LevelEditor {

using Norvex::GenericAbstractDataEditor;

// Lets the user choose a text from the field's choices. Any other text is shown as it is, and stays until the user
// chooses another.
class GenericDataEnumCombo final : public GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;
    void ChangeEnumValue(int listIdx, const std::shared_ptr<Norvex::IconListItem> &value);
    void OnOptionsButtonClick();

    static void Describe(TypeDescription<GenericDataEnumCombo> type);

protected:
    void OnCreated() override;

private:
    Ref<Norvex::ComboBox> dataEnumComboIcons;
};

// Edits a whole number between two limits.
class GenericDataSlider final : public GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;

    static void Describe(TypeDescription<GenericDataSlider> type);

protected:
    void OnCreated() override;

private:
    void OnValueChanged(float value);

    Ref<Norvex::DesktopSlider> dataSlider;
};

// Makes the row of a text as high as its lines.
void FitHeight(AbstractGenericDataField &text, ptrdiff_t least = 1);

// Edits texts and whole numbers. A text with several lines keeps all of them.
class GenericDataTextInput final : public GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;
    void OnOptionsButtonClick();

    static void Describe(TypeDescription<GenericDataTextInput> type);

protected:
    void OnCreated() override;

private:
    void ShowValue();
    void OnEndEdit(const std::string &text);

    Ref<TextField> dataTextInput;
};

class GenericDataToggle final : public GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;

    static void Describe(TypeDescription<GenericDataToggle> type);

protected:
    void OnCreated() override;

private:
    void OnValueChanged(bool isOn);

    Ref<Toggle> dataToggle;
};

class GenericDataVector final : public GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;
    void OnOptionsButtonClick();

    static void Describe(TypeDescription<GenericDataVector> type);

protected:
    void OnCreated() override;

private:
    void OnValuesChange(const Norvex::VectorValue &value);

    Ref<Norvex::PexlarVectorInput> dataVectorInput;
};

// Edits values of type float and double, which are shown with as few digits as possible.
class GenericDataFraction final : public GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;

    static void Describe(TypeDescription<GenericDataFraction> type);

protected:
    void OnCreated() override;

private:
    void ShowValue();
    void OnEndEdit(const std::string &text);

    Ref<TextField> input;
};

// A short text in place of an editor: what is in a record or list, or a value that can't be changed here.
struct FieldNote {
    std::string text;

    friend const std::string &ToText(const FieldNote &note) { return note.text; }
};

class GenericDataNote final : public GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;

    static void Describe(TypeDescription<GenericDataNote> type);

private:
    Ref<Label> label;
};

// The value of a field that refers to an asset: as files write it, or empty for none.
struct AssetName {
    std::string identifier;

    bool operator==(const AssetName &) const = default;
    friend const std::string &ToText(const AssetName &name) { return name.identifier; }
};
// Returns the names of the assets that a field offers, whenever its list opens. The field keeps this function in
// Options.Data.
using AssetChoices = std::function<std::vector<std::string>()>;

class GenericDataAssetName final : public GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;

    static void Describe(TypeDescription<GenericDataAssetName> type);

protected:
    void OnCreated() override;

private:
    void OnOpening();
    void OnSelect(int index, const std::shared_ptr<Norvex::IconListItem> &item);

    Ref<Norvex::ComboBox> choices;
};

}
