#pragma once

// Root of the classes that are owned or handed around without their type being known.
class YObject {
public:
    virtual ~YObject() = default;
};
