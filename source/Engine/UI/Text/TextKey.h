#pragma once

#include "Hostside/Scene/Component.h"

#include <string>

namespace Norvex {

// Gives the label beside it the text of a key, as soon as it is created: others may use that text as a format. Without
// a key the label is left to whoever fills it. It follows a change of the locale, unless somebody has written over it.
class TextKey final : public Component {
public:
    void SetKey(std::string newKey);
    // Again, after others have set the label's text.
    void Show();

    static void Describe(TypeDescription<TextKey> type);

private:
    void OnCreated() override;
    void OnLocaleChanged();

    std::string key;
    // For the place {0}.
    std::string argument;

    std::string shown;
};

}
