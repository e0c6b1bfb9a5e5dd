#pragma once

#include "core/YObject.h"
#include "io/YXMLItem.h"

// The smallest thing that documents keep: a text in one attribute, named by the id.
class YStorable : public YObject {
public:
    const YString& GetId() const { return id_; }
    void SetId(YString id) { id_ = std::move(id); }

    virtual YString GetStoredText() const { return {}; }
    virtual void SetStoredText(const YString&) {}
    virtual bool ResetToDefault() { return false; }  // true when something changed
    virtual void SaveXml(YXMLItem& item) const { item.SetAttribute(id_, GetStoredText()); }
    virtual void LoadXml(const YXMLItem& item);  // resets to the default when the attribute is missing

private:
    YString id_ = u"value";
};
