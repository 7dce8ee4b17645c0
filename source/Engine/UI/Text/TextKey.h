#pragma once

#include "Hostside/Scene/Component.h"

#include <string>

namespace Norvex {

// Shows the text of its key, if any, in the label on the same object. Sets it on creation, since other components may
// use it as a format. Updates it when the locale changes, unless other code has changed it.
class TextKey final : public Component {
public:
    void SetKey(std::string newKey);
    // Sets the text again, after other code has changed it.
    void Show();

    static void Describe(TypeDescription<TextKey> type);

private:
    void OnCreated() override;
    void OnLocaleChanged();

    std::string key;
    // Fills the placeholder {0}.
    std::string argument;

    std::string shown;
};

}
