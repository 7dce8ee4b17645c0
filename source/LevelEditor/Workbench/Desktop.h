#pragma once

#include <string>
#include <string_view>

// What the workbench asks of the computer that it runs on.
namespace LevelEditor {

class OpenInFileBrowser {
public:
    // Shows the folder, or that of the file.
    static void Open(const std::string &path);
};

class LayoutUtility {
public:
    // There are no layout files.
    static std::string DefaultLayoutsPath() { return ""; }
};

namespace PexlarUtils {
// Nothing speaks here, and nothing runs commands.
inline void TextToSpeech(std::string_view, std::string_view = {}) {}
inline void RunCommand(std::string_view) {}
}

}
