#pragma once

#include <memory>
#include <span>

#include "controls/YAxis.h"
#include "graphics/YAlphaMask.h"

// One cycle as a curve that is filled to its middle.
std::shared_ptr<const YAlphaMask> YDrawSignalShape(std::span<const float> cycle, YSize size);
// Some harmonics as bars, a sign for all that is about them.
std::shared_ptr<const YAlphaMask> YDrawHarmonics(YSize size);
