#pragma once

#include <map>
#include <string>

namespace StandIns {

// The contents of files by their names, such as "pictures/Title.svg".
using FileSet = std::map<std::string, std::string>;

// A ZIP archive of the files. The same files always give the same bytes.
std::string MakeArchive(const FileSet &files);

}
