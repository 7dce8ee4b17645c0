#pragma once

#include "Engine/UI/Text/TextKey.h"
#include "Hostside/Canvas/TextField.h"

namespace Norvex {

// Additions to a text field: how much of its length limit is used, and a line for an error in the text.
class TextFieldFrame final : public Component {
public:
    // Shows the error until the text changes. An empty key hides it.
    void ShowError(std::string key);

    static void Describe(TypeDescription<TextFieldFrame> type);

private:
    void OnCreated() override;
    void OnTextChanged(const std::string &text);

    Ref<TextField> field;
    Ref<Label> count;
    Ref<TextKey> error;
    Ref<SceneObject> errorRim;
};

}
