/*
 * Builds the tree of a rich text from the tags and texts of its markup. Apply stores a tag while a
 * tag set is being defined; otherwise it tries styles, paragraphs, tables, objects and at last the
 * tag sets. Styles live on stacks and are copied into a run when it starts. New items go into
 * container_, which is null between the cells of a row. Text goes into paragraph_, which is null
 * when the next text must begin another one. The open rows are in rows_, outermost first.
 */
#include "controls/YSTMLParser.h"

namespace {

// A text may define tag sets that use each other without end. Each table in a table can double the time that measuring
// takes, so what lies deeper than this stands as paragraphs below one another.
constexpr int kDeepestReplay = 32;
// The depth alone does not bound the work: if each of 32 sets used the next one twice, the tags
// would double 32 times. This is a total over all replays, not a limit for one.
constexpr int kMostReplayedTags = 10000;
constexpr size_t kDeepestTable = 4;

template <class Value>
struct Named {
    std::u16string_view name;
    Value value;
};

constexpr Named<YStdFont> kFonts[] = {
    {u"normal", YStdFont::Normal}, {u"b", YStdFont::Bold},    {u"i", YStdFont::Italic},  {u"s", YStdFont::Small},
    {u"l1", YStdFont::Large1},     {u"l2", YStdFont::Large2}, {u"l3", YStdFont::Large3}, {u"l4", YStdFont::Large4}};
constexpr Named<YStdColor> kColors[] = {{u"cd", YStdColor::Text},      {u"cred", YStdColor::Red},
                                        {u"cgreen", YStdColor::Green}, {u"cblue", YStdColor::Blue},
                                        {u"clight", YStdColor::Light}, {u"cdark", YStdColor::Dark}};
constexpr Named<YTextFlags> kAlignments[] = {{u"left", YTextFlags::LeftTop},
                                             {u"center", YTextFlags::Centre},
                                             {u"right", YTextFlags::Right},
                                             {u"justify", YTextFlags::Justify}};

template <class Value, size_t N>
const Value* Find(const Named<Value> (&table)[N], std::u16string_view name) {
    const auto* found = std::ranges::find_if(table, [&](const auto& entry) { return YSameName(entry.name, name); });
    return found == std::end(table) ? nullptr : &found->value;
}

// Any closing tag ends the innermost element of its kind; the first entry always stays.
template <class Stack, class Value>
void PushOrPop(Stack& stack, Value value, bool closing) {
    if (!closing)
        stack.push_back(value);
    else if (stack.size() > 1)
        stack.pop_back();
}

}  // namespace

void YSTMLParser::Read(const YString& markup) {
    Parse(markup);
    // Rows that the markup left open never came through CloseRow, so their shares are fixed here.
    for (YSTMLTableRow* row : rows_)
        row->FixShares();
}

bool YSTMLParser::OnElement(const YString& name, std::span<YAttribute> attributes, bool closing) {
    Apply(name, attributes, closing);
    return false;
}

void YSTMLParser::Apply(const YString& name, std::span<const YAttribute> attributes, bool closing) {
    const YSTMLAttributes values(attributes);
    if (YSameName(name, u"tagset")) {
        definesTagSet_ = !closing;
        if (const YString* setName = values.Find(u"name"); !closing)
            tagSets_.push_back({setName ? *setName : YString(), {}});
    } else if (definesTagSet_) {
        // There is a last set, as the flag becomes true in the same call that adds one. The
        // attributes are copied, since they are needed again at every replay.
        tagSets_.back().tags.push_back({name, {attributes.begin(), attributes.end()}, closing});
    } else if (!ApplyStyle(name, values, closing) && !ApplyParagraph(name, values, closing) &&
               !ApplyTable(name, values, closing) && !ApplyObject(name, values, closing)) {
        Replay(name, closing);
    }
}

bool YSTMLParser::ApplyStyle(const YString& name, const YSTMLAttributes& attributes, bool closing) {
    if (const YStdFont* font = Find(kFonts, name))
        PushOrPop(fonts_, *font, closing);
    else if (const YStdColor* color = Find(kColors, name))
        PushOrPop(colors_, *color, closing);
    else if (YSameName(name, u"ci"))
        highlights_ += closing ? -1 : 1;
    else if (YSameName(name, u"alpha"))
        PushOrPop(alphas_, attributes.GetByte(u"value", 255), closing);
    else
        return false;
    // Between cells there is no place for a run; the stacks keep the style for the next one.
    if (container_)
        StartRun();
    return true;
}

bool YSTMLParser::ApplyParagraph(const YString& name, const YSTMLAttributes& attributes, bool closing) {
    const YTextFlags* alignment = Find(kAlignments, name);
    if (!alignment && !YSameName(name, u"p"))
        return false;
    // Opening and closing tags both end the current paragraph. Text after a closing one starts
    // another by itself.
    paragraph_ = nullptr;
    if (closing)
        return true;
    if (alignment)
        alignment_ = *alignment;
    if (container_) {
        StartParagraph();
        paragraph_->Read(attributes);
    }
    return true;
}

bool YSTMLParser::ApplyTable(const YString& name, const YSTMLAttributes& attributes, bool closing) {
    const bool isRow = YSameName(name, u"tr"), isItem = YSameName(name, u"li");
    if (isRow || isItem) {
        if (closing)
            CloseRow();
        else if (isItem)
            AddListItem(attributes.GetInt(u"size", 2));
        else if (YSTMLTableRow* row = OpenRow())
            row->Read(attributes);
        return true;
    }
    if (!YSameName(name, u"td"))
        return false;
    if (rows_.empty() || (closing && !rows_.back()->GetLastCell()))
        return true;
    paragraph_ = nullptr;
    // In a row too deep to be built, a cell just begins a new paragraph in the cell around it.
    if (deeperRows_ > 0)
        return true;
    // After a closing tag this stays null, so text between two cells is dropped.
    container_ = nullptr;
    if (!closing) {
        YSTMLTableCell& cell = rows_.back()->AddCell();
        cell.Read(attributes);
        container_ = &cell;
    }
    return true;
}

template <class Object>
void YSTMLParser::AddObject(const YSTMLAttributes& attributes) {
    if (container_)
        container_->Add(std::make_unique<Object>()).Read(attributes);
}

bool YSTMLParser::ApplyObject(const YString& name, const YSTMLAttributes& attributes, bool closing) {
    if (closing)
        return false;
    if (YSameName(name, u"img")) {
        auto image = std::make_unique<YSTMLImage>();
        image->Read(attributes);
        AddPicture(std::move(image));
    } else if (YSameName(name, u"hline")) {
        AddObject<YSTMLLine>(attributes);
        // Otherwise text after the line would join the paragraph above it.
        paragraph_ = nullptr;
    } else if (YSameName(name, u"rectangle")) {
        AddObject<YSTMLRectangle>(attributes);
    } else if (YSameName(name, u"indicator")) {
        AddObject<YSTMLIndicator>(attributes);
    } else {
        return false;
    }
    return true;
}

void YSTMLParser::Replay(const YString& name, bool closing) {
    if (replayDepth_ == kDeepestReplay)
        return;
    replayDepth_++;
    // Goes by index, as applying a tag may add sets and move the vector. Sets of the same name all
    // apply, in the order of their definition.
    for (size_t i = 0; i < tagSets_.size(); i++) {
        if (!YSameName(tagSets_[i].name, name))
            continue;
        const std::vector<Tag> tags = tagSets_[i].tags;  // a copy: a set may define further ones
        for (size_t k = 0; k < tags.size() && replayedTags_ < kMostReplayedTags; k++) {
            // Closing walks backwards and ends what the set opened: for b and cred it ends cred,
            // then b. Closing tags within the set are passed over, but still count towards the
            // limit.
            const Tag& tag = closing ? tags[tags.size() - 1 - k] : tags[k];
            replayedTags_++;
            if (!closing)
                Apply(tag.name, tag.attributes, tag.closing);
            else if (!tag.closing)
                Apply(tag.name, tag.attributes, true);
        }
    }
    replayDepth_--;
}

bool YSTMLParser::OnText(const YString& text) {
    if (!container_)
        return false;
    if (!paragraph_)
        StartParagraph();
    YSTMLRun& run = paragraph_->runs.back();
    YString shown = text;
    // Blanks at the start of a paragraph vanish. Once the first run has text or a second run
    // exists they are kept, as they may separate words.
    if (paragraph_->runs.size() == 1 && run.text.IsEmpty())
        shown.TrimLeft();
    run.text.Append(shown);
    return false;
}

void YSTMLParser::StartParagraph() {
    const YTextFlags flags = singleLine_ ? alignment_ | YTextFlags::SingleLine : alignment_;
    paragraph_ = &container_->Add(std::make_unique<YSTMLParagraph>(flags));
    // Gives the paragraph its first run at once, since measuring and painting need one. The two
    // methods call each other, which ends here because paragraph_ is set by now.
    StartRun();
}

void YSTMLParser::StartRun() {
    if (!paragraph_)
        return StartParagraph();
    std::vector<YSTMLRun>& runs = paragraph_->runs;
    // An empty run takes the new style instead of staying behind, so b followed by cred makes one
    // run.
    if (runs.empty() || !runs.back().IsEmpty())
        runs.emplace_back();
    YSTMLRun& run = runs.back();
    run.font = fonts_.back();
    run.color = colors_.back();
    run.alpha = alphas_.back();
    run.isHighlighted = highlights_ > 0;
}

void YSTMLParser::AddPicture(std::unique_ptr<YSTMLObject> picture) {
    if (!container_)
        return;
    StartRun();
    paragraph_->runs.back().object = std::move(picture);
    // A run with a picture counts as one character whatever its text, so the next text needs a run
    // of its own.
    StartRun();
}

YSTMLTableRow* YSTMLParser::OpenRow() {
    if (!container_)
        return nullptr;
    paragraph_ = nullptr;
    if (rows_.size() == kDeepestTable) {
        // Counted so that its closing tag does not close a row that was built. container_ stays as
        // it is, so the content goes on in the current cell.
        deeperRows_++;
        return nullptr;
    }
    YSTMLTableRow& row = container_->Add(std::make_unique<YSTMLTableRow>());
    rows_.push_back(&row);
    container_ = nullptr;
    return &row;
}

void YSTMLParser::CloseRow() {
    if (rows_.empty())
        return;
    paragraph_ = nullptr;
    if (deeperRows_ > 0) {
        deeperRows_--;
        return;
    }
    rows_.back()->FixShares();
    rows_.pop_back();
    // A row is opened at the root or inside a cell, so an enclosing row has a last cell to return
    // to.
    container_ = rows_.empty() ? &root_ : rows_.back()->GetLastCell();
}

void YSTMLParser::AddListItem(int64_t size) {
    YSTMLTableRow* row = OpenRow();
    if (!row)
        return;
    YSTMLTableCell& bullet = row->AddCell();
    bullet.autoSize = true;
    bullet.vertical = YVerticalObjectLayout::Center;
    const YStdIcon icon = size == 1 ? YStdIcon::Bullet1 : size == 2 ? YStdIcon::Bullet2 : YStdIcon::Bullet3;
    bullet.Add(std::make_unique<YSTMLImage>(icon));
    // What follows goes beside the bullet, into the second cell, until CloseRow ends the item like
    // any other row.
    container_ = &row->AddCell();
}
