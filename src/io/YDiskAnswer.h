#pragma once

#include "core/YString.h"

// A disk in the network may be silent for hours, and whoever reads from it waits as long. The functions here wait for
// half a second at most.

bool YDiskAnswers(const YString& path);  // "there is nothing" is an answer, too
// The same when the folder around it has just answered: only a path to another disk has to be asked.
bool YDiskAnswersInside(const YString& path);
bool YLeadsToFolder(const YString& link);  // also true while the disk behind the link is silent
