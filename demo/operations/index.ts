// Each file registers the operations of one area.
import './monitor'
