#include "Engine/Services/Logging/MethodBaseExt.h"

#include "Foundation/Text.h"

namespace Norvex {

// Returns "Norvex", "Pool" and "Get" for "std::vector<int> Norvex::Pool<T>::Get(int) [with T = int]".
static std::vector<std::string> QualifiedNameAt(const std::source_location &place) {
    std::string name;
    int depth = 0;
    for (const char character : std::string_view(place.function_name())) {
        if (character == '(' && depth == 0)
            break;
        depth += (character == '<') - (character == '>');
        if (depth == 0 && character != '>')
            name += character;
    }
    return Split(name.substr(name.find_last_of(" *&") + 1), "::");
}

std::string MethodBaseExt::CleanClassName(const std::source_location &place) {
    if (Contains(place.function_name(), "::<lambda"))
        return "<color=red>CLOSURE</color>";
    const std::vector<std::string> names = QualifiedNameAt(place);
    return names.size() > 1 ? names[names.size() - 2] : "";
}

std::string MethodBaseExt::CleanName(const std::source_location &place) { return QualifiedNameAt(place).back(); }

}
