#pragma once

#include "Engine/Utilities/Future.h"

#include <string>

namespace Hostside {
class Transform;
}

// The folders that generated levels go into.
namespace LevelEditor::GeneratedFolder {

// Makes the folder, or asks whether its files may go to the trash. The result tells whether the folder is now there and
// empty. If the user refuses, no result ever comes.
std::shared_ptr<Norvex::Future<bool>> Open(const std::string &path, const Hostside::Transform *asker);

// While such an object exists, the workbench doesn't reload its trees of the project's files. Changes to files are
// reported when it is destroyed.
class QuietProject {
public:
    QuietProject();
    ~QuietProject();
    QuietProject(const QuietProject &) = delete;
    // Reports the changes to files now, not only in the destructor, for callers that go on working with these files.
    void TellChanges();

private:
    bool isTold = false;
};

}
