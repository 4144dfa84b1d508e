#pragma once

class RecordList;

/// Lets a list ask its user before it deletes what `planRemoval` was called for, and say what it couldn't delete.
void askBeforeDeletions(RecordList &list);
