#pragma once

#include "Engine/UI/Text/TextKey.h"
#include "Hostside/Canvas/TextField.h"

namespace Norvex {

// What stands around a text field: how much of its limit is used, and a line that says what is wrong with the text.
class TextFieldFrame final : public Component {
public:
    // Until the text changes. An empty key takes it away.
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
