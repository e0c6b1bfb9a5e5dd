#pragma once

#include "core/YList.h"

struct FT_FaceRec_;

// One face of a font file.
struct YFontDescriptor {
    YString path;  // empty when the face came from memory
    YString name;  // "DejaVu Sans"; other styles than regular, bold and italic are named too: "DejaVu Sans Condensed"
    bool bold = false;
    bool italic = false;

    void SetFromFace(const FT_FaceRec_& face);
};

// The fonts of a folder and of those in it, the first face of each file.
class YFontList {
public:
    explicit YFontList(const YString& folder);

    // The fonts of this computer, found at the first use and kept until the module goes. GUI thread.
    static const YFontList& System();

    // Names match without regard to case. Raises when there is no such face; a missing style only raises when no other
    // will do.
    const YFontDescriptor& Find(const YString& name, bool bold, bool italic, bool acceptOtherStyle) const;
    int GetCount() const { return faces_.GetCount(); }

private:
    YList<YFontDescriptor> faces_;  // by name, then plain ones first
};
