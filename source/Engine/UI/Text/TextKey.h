#pragma once

#include "Hostside/Scene/Component.h"

#include <string>

namespace Norvex {

// Shows the text of a key in the label on the same object, as soon as it is created, since other components may use the
// text as a format. Does nothing without a key. When the locale changes, updates the label unless other code has
// changed the text.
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
